#include "FigureEffects.h"

#include <algorithm>
#include <cmath>

#include "PlayerActor.h"
#include "PlayerFigure.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "game/page/Atlas.h"
#include "progress/missions/Api.h"

namespace {

constexpr int fadeTag = 102;
constexpr float fullDamage = 100;

bool simulated() { return delegate()->match.localSimulation(); }

void burst(engine::Particles* particles) {
  if (particles) particles->restart();
}

// Four stars that circle a knocked-out head, smaller and fainter on the far side.
class StarRing : public Node {
 public:
  StarRing() {
    for (int i = 0; i < 4; ++i) add<Sprite>({.scale = 1.5f}, "game/star.png")->opacity(0);
    updates(true);
  }

 private:
  void update(float dt) override {
    appeared_ = std::min(1.f, appeared_ + dt / .25f);
    float angle = angle_;
    for (Node* star : children()) {
      star->pos(Vec2{0, 30} + engine::toward(-angle) * Vec2{40, 15});
      const float y = star->pos().y;
      if (y > 30) star->scale(1.5f - (y - 30) / 30);
      star->opacity(int((y > 30 ? 255 - 2.2f * y : 255) * appeared_));
      angle += 90;
    }
    angle_ = std::fmod(angle_ + direction_ * 60 * dt, 360.f);
  }

  const float direction_ = engine::roll(2) ? -1 : 1;
  float angle_ = 0;
  float appeared_ = 0;
};

}  // namespace

FigureEffects::FigureEffects(PlayerActor& actor, PlayerFigure& figure, bool inMatch) : actor_(actor), figure_(figure) {
  if (!inMatch) return;
  sparkle_ = actor.add<engine::Particles>({.at = {0, 15}, .scale = .75f}, "sizeup.plist");
  iceBreak_ = actor.add<engine::Particles>({.at = {0, 40}, .scale = 5}, "unfreeze.plist");
  iceHit_ = actor.add<engine::Particles>({.at = {40 * figure.facing, -40}, .scale = 2}, "unfreeze.plist");
}

void FigureEffects::freeze(float seconds) {
  frozen.left = seconds;
  if (frozen.on) return;
  frozen.on = true;
  sound("player/freeze/freeze.wav");
  ice_ =
      actor_.add<Sprite>({.at = {10 * figure_.facing, -90}, .anchor = engine::corner::bottom, .name = "ice"}, atlas({280, 170, 110, 145}));
  ice_->scale({1.6f, 1.1f});
  ice_->flip(figure_.facing > 0);
  ice_->opacity(0);
  ice_->run(engine::fadeTo(255, .075f));
  iceHitsLeft_ = delegate()->match.tutorialMatch ? 10 : int(seconds) + engine::roll(6);
}

void FigureEffects::unfreeze() {
  if (!frozen.on) return;
  if (actor_.body.clone) actor_.body.clone->unfreeze();
  frozen.on = false;
  sound("player/freeze/crack.wav");
  std::exchange(ice_, nullptr)->remove();
  burst(iceBreak_);
}

void FigureEffects::hitIce() {
  if (!frozen.on) return;
  iceHits_ = (iceHits_ + 1) % 6;
  sound(sformat("player/freeze/break-hit-%i.wav", iceHits_));
  burst(iceHit_);
  if (!simulated()) return;  // online the host counts
  --iceHitsLeft_;
  if (iceHitsLeft_ == 0) unfreeze();
}

void FigureEffects::takeHit(bool attackerBig, bool legHit) {
  if (coma.on || big.on || engine::seconds() - lastHit_ <= .2) return;
  lastHit_ = engine::seconds();
  float& damage = actor_.body.damage;
  damage += (attackerBig ? 37.5f : 30) * (legHit ? 1 : 1.5f);
  if (damage <= fullDamage) return;
  damage = fullDamage;
  if (simulated()) comaIn();  // online the host decides
}

void FigureEffects::heal(float dt) {
  float& damage = actor_.body.damage;
  damage = std::clamp(damage, 0.f, fullDamage);
  tintFace({uint8_t(255 - .5f * damage), uint8_t(255 - 2 * damage), 255});
  damage = std::max(0.f, damage - 30 * dt);
}

void FigureEffects::tintFace(Color color) {
  figure_.head->tint(color);
  figure_.mask->tint(color);
}

void FigureEffects::comaIn() {
  const bool byUser = !actor_.body.own && !delegate()->match.spectating;
  if (byUser) DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::FaintOpponents, 1);
  coma.left = 2;
  actor_.body.input.reset();
  if (coma.on) return;
  coma.on = true;
  if (simulated()) Bridge::getInstance()->reportGAIEvent("Faint", "Offline", "");
  actor_.body.damage = fullDamage;
  sound("faint.wav");
  addStars();
  wobbleHead();
}

void FigureEffects::addStars() {
  if (stars_) stars_->remove();
  stars_ = actor_.add<StarRing>({.at = {0, figure_.bodyNode->pos().y + 30}, .name = "stars"});
}

void FigureEffects::wobbleHead() {
  using namespace engine;
  const auto lean = [](float side) { return together(turnTo(7.5f * side, 1), moveTo({6 * side, 0}, 1)); };
  figure_.headNode->stop(sway_);
  sway_ = figure_.headNode->run(forever(eased(ease::inOut(2), sequence(lean(figure_.facing), lean(-figure_.facing)))));
}

bool FigureEffects::headSways() const { return figure_.headNode->running(sway_); }

void FigureEffects::comaOut() {
  using namespace engine;
  if (!coma.on) return;
  coma.on = false;
  actor_.body.damage = 0;
  figure_.headNode->stop(sway_);
  sway_ = figure_.headNode->run(eased(ease::inOut(2), together(turnTo(0, .3f), moveTo({}, .3f))));
  if (!stars_) return;
  stars_->updates(false);
  for (Node* star : stars_->children()) star->run(fadeTo(0, .25f));
  stars_->run(sequence(delay(.25f), removeSelf()));
}

void FigureEffects::resetComa() {
  tintFace({});
  actor_.body.damage = 0;
  figure_.headNode->pos({});
  figure_.headNode->turn(0);
  comaOut();
}

void FigureEffects::sizeUp(float seconds) {
  if (big.on) return;
  big = {true, seconds};
  comaOut();
  actor_.updateScale();
  actor_.closeSmiley();
  if (!invisible.on) burst(sparkle_);
  unfreeze();
}

void FigureEffects::sizeNormal() {
  if (!big.on) return;
  big.on = false;
  actor_.updateScale();
  actor_.closeSmiley();
  if (invisible.on) return;
  sound("player/item-normal.wav");
  burst(sparkle_);
}

void FigureEffects::goInvisible(bool ownView, float seconds) {
  invisible = {true, seconds};
  sound(ownView ? "player/item-green.wav" : "player/item-red.wav");
  if (ownView)
    fadeAll(125, 0);
  else
    fadeAll(0, .25f);
}

void FigureEffects::goVisible() {
  if (!invisible.on) return;
  invisible.on = false;
  sound("player/item-normal.wav");
  burst(sparkle_);
  fadeAll(255, 0);
}

// Ice, stars and bubble stay visible, so they give an invisible player away.
void FigureEffects::fadeAll(int opacity, float seconds) {
  std::vector<Node*> nodes{figure_.shadow, sparkle_, iceBreak_, iceHit_};
  for (Sprite* part : figure_.parts()) nodes.push_back(part);
  std::erase(nodes, nullptr);
  for (Node* node : nodes) {
    node->stopTag(fadeTag);
    if (seconds > 0)
      node->run(engine::fadeTo(opacity, seconds), fadeTag);
    else
      node->opacity(opacity);
  }
}

void FigureEffects::moveNormal() {
  if (reversed.on) sound("player/item-normal.wav");
  reversed.on = false;
}

bool FigureEffects::heldBig() const {
  const MatchSetup& match = delegate()->match;
  return match.has(RoomFeature::bigPlayers) || (match.has(RoomFeature::opponentBig) && !actor_.body.own);
}

bool FigureEffects::heldInvisible() const { return delegate()->match.has(RoomFeature::opponentInvisible) && !actor_.body.own; }

void FigureEffects::normal() {
  figure_.boots->turn(0);
  if (actor_.body.own || !delegate()->match.has(RoomFeature::opponentBig)) actor_.setGoalAreaScale(1);
  unfreeze();
  if (!heldInvisible()) goVisible();
  if (!heldBig()) sizeNormal();
  moveNormal();
  resetComa();
}

void FigureEffects::countDown(float dt) {
  if (!heldInvisible() && invisible.runsOut(dt)) goVisible();
  if (frozen.runsOut(dt)) unfreeze();
  if (reversed.runsOut(dt)) moveNormal();
  if (!heldBig() && big.runsOut(dt)) sizeNormal();
  if (coma.runsOut(dt)) comaOut();
}
