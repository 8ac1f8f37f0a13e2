// How a figure stands about in menus.
#include "PlayerActor.h"
#include "PlayerFigure.h"
#include "engine/Random.h"
#include "game/skills/Api.h"

using namespace engine;

namespace {

float someSeconds(float least, int hundredths) { return least + float(roll(hundredths)) / 100; }

void sway(PlayerFigure& figure, float firstSide) {
  const float seconds = someSeconds(1.5f, 101);
  figure.bodyNode->run(forever(eased(ease::inOut(3), sequence(turnTo(5 * firstSide, seconds), turnTo(-5 * firstSide, seconds)))));
}

// The figure rises on its toes and sinks again, after every pause.
Action hopBy(Vec2 from, Vec2 rise, float pause) {
  return forever(eased(ease::inOut(3), sequence(delay(pause), moveTo(from + rise, 1), moveTo(from, 1.5f))));
}

void hopBoots(Sprite* boots, float turn, Vec2 shift, float pause) {
  boots->run(forever(eased(ease::inOut(3), sequence(delay(pause), turnTo(turn, 1), turnTo(0, 1.5f)))));
  boots->run(hopBy({}, shift, pause));
}

void showSpeed(Node& actor, PlayerFigure& figure) {
  const Vec2 home = actor.pos();
  const float k = actor.scale().y;
  const auto dash = [](Action back, Action forth, Action rest) {
    return forever(eased(ease::inOut(2), sequence(delay(1), back, forth, rest)));
  };
  actor.run(dash(moveTo(home + Vec2{-40 * k, 0}, .4f), moveTo(home + Vec2{30 * k, 0}, .4f), moveTo(home, .6f)));
  figure.boots->run(dash(turnTo(-10, .4f), turnTo(10, .4f), turnTo(0, .6f)));
  figure.headNode->run(dash(turnTo(5, .4f), turnTo(-5, .4f), turnTo(0, .6f)));
}

void showJump(Node& actor, PlayerFigure& figure) {
  const Vec2 home = actor.pos();
  const Vec2 top = home + Vec2{0, 35 * actor.scale().y};
  actor.run(forever(sequence(delay(1.5f), moveTo(top, .25f, ease::out(2)), moveTo(home, .25f, ease::in(2)), delay(.25f))));
  const auto boots = [](Vec2 at, float turn) { return together(moveTo(at, .25f), turnTo(turn, .25f)); };
  figure.boots->run(forever(sequence(delay(1.25f), boots({9, -7}, 15), boots({}, 0), boots({-6, 5}, -10), boots({}, 0))));
  const Action crouch =
      forever(sequence(delay(1), moveBy({0, -5}, .25f), moveBy({0, 10}, .5f), moveBy({0, -7}, .25f), moveBy({0, 2}, .25f)));
  figure.bodyNode->run(crouch);
  figure.jersey->run(crouch);
  figure.tail->run(crouch);
}

void showShot(Node& actor, PlayerFigure& figure) {
  const Vec2 home = actor.pos();
  const float k = actor.scale().x;
  const auto everyThreeSeconds = [](Action shot) { return forever(together(delay(3), sequence(delay(1), shot))); };
  actor.run(everyThreeSeconds(
      eased(ease::inOut(2), sequence(moveTo(home + Vec2{-30 * k, 0}, .4f), moveTo(home + Vec2{10 * k, 0}, .8f), moveTo(home, .5f)))));
  figure.boots->run(everyThreeSeconds(
      sequence(turnTo(15, .7f, ease::inOut(2)), delay(.2f), turnTo(-40, .1f, ease::in(2)), turnTo(0, .25f, ease::out(2)))));

  auto* ball = actor.add<Sprite>({.height = 50, .hidden = true}, "page/modes/ball1.png");
  const Action appear = call([ball] {
    ball->pos({45, 250});
    ball->visible(true);
  });
  const Action ontoTheFoot = together(moveTo({60, -25}, .4f), turnBy(200, .4f));
  const Action away = together(moveTo({.5_w, 0}, .4f), turnBy(120, .4f));
  ball->run(everyThreeSeconds(sequence(appear, delay(.6f), ontoTheFoot, away)));
}

void showSize(Node& actor) {
  const Vec2 home = actor.pos(), k = actor.scale();
  const Action grow = eased(ease::out(2), together(scaleTo(k * 1.15f, .4f), moveTo(home + Vec2{0, 10 * k.y}, .4f)));
  const Action back = eased(ease::in(2), together(scaleTo(k, .25f), moveTo(home, .25f)));
  actor.run(forever(sequence(delay(1), grow, back)));
}

}  // namespace

void PlayerActor::animateTail() {
  const float up = 10 * figure_->facing;
  const Action wag = sequence(turnTo(up, .3f), turnTo(-up, .3f), turnTo(up, .3f), turnTo(-up / 2, .3f), turnTo(0, .3f));
  figure_->tail->run(forever(sequence(delay(someSeconds(5, 1000)), eased(ease::inOut(3), wag))));
}

void PlayerActor::animateForUI(bool, bool randomDelay) {
  const float wait = randomDelay ? someSeconds(1, 300) : 0;
  animateTail();
  run(sequence(delay(wait), call([this, home = pos()] {
                 run(hopBy(home, {0, 6.75f * scale().y}, 5));
                 hopBoots(figure_->boots, 10 * figure_->facing, {7.5f * figure_->facing, -5}, 5);
               })));
  sway(*figure_, figure_->facing);
}

void PlayerActor::animateForStore(bool) {
  addShadow();
  animateTail();
  const float pause = someSeconds(5, 501);
  run(hopBy(pos(), {0, 12.5f * scale().y}, pause));
  figure_->shadow->run(hopBy(figure_->shadow->pos(), {0, -12.5f}, pause));  // so that it stays on the ground
  hopBoots(figure_->boots, 20, {15, -10}, pause);
  sway(*figure_, roll(2) ? 1 : -1);
}

void PlayerActor::animateForFriends() { sway(*figure_, figure_->facing); }

void PlayerActor::animateForSkill(SkillType skill) {
  switch (skill) {
    case SkillType::move:
      return showSpeed(*this, *figure_);
    case SkillType::jump:
      return showJump(*this, *figure_);
    case SkillType::kick:
      return showShot(*this, *figure_);
    case SkillType::scale:
      return showSize(*this);
  }
}

void PlayerActor::addShadow() {
  if (figure_->shadow) figure_->shadow->remove();
  figure_->shadow = add<Sprite>({.at = {0, -60}, .z = -100, .scale = 1.6f}, "page/store/storeShadow.png");
}
