#include "ScoreBoard.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/Clock.h"
#include "game/page/Atlas.h"
#include "ui/Make.h"

namespace {

constexpr Color plainFace{160, 160, 160}, goldFace{255, 208, 50}, cupFace{255, 164, 31};

TextStyle digits(float size, Color color = {}) { return look(size, color, "forcetodismay").plain(); }
Color faceColor(const MatchSetup& match) {
  if (match.cupMatch) return cupFace;
  return match.stakeMatch ? goldFace : plainFace;
}

Vec2 clockAt() { return {0, -24_u}; }
Vec2 boardShownAt() { return {0, 17.5_u}; }
Vec2 boardHiddenAt() { return {0, 150_u}; }

}  // namespace

ScoreBoard::ScoreBoard() {
  const MatchSetup& match = delegate()->match;
  randomLength_ = match.has(RoomFeature::refereeEndsAnyTime);
  panel_ = add<Node>({.at = boardHiddenAt()});
  addFace();
  addClock();
  name1Label = addSide(sides_[0], -40_u);
  name2Label = addSide(sides_[1], 41.5_u);
  if (!match.alone()) {
    warningIcon = panel_->add<Sprite>({.height = 32.5_u, .hidden = true}, atlas({350, 320, 50, 50}));
    warningIcon->opacity(0);
  }
  reset();
}

void ScoreBoard::addFace() {
  const MatchSetup& match = delegate()->match;
  const Place place{.at = {0, -.057_h}, .height = 64_u};
  if (match.teamLeagueMatch) {
    background_ = panel_->add<Sprite>(place, "game/teamStadium/scoreboard.png");
    return;
  }
  background_ = panel_->add<Sprite>(place, atlas({210, 100, 183, 64}));
  background_->tint(faceColor(match));
  panel_->add<Sprite>(place, atlas({81, 240, 183, 64}));
}

void ScoreBoard::addClock() {
  using namespace engine;
  if (!randomLength_) {
    timeLabel_ = addText(panel_, {.at = clockAt(), .name = "clock"}, "-", digits(26_u).within(65_u));
    return;
  }
  timeLabel_ = addText(panel_, {.at = clockAt(), .name = "clock"}, "?", look(26_u, ink::white, "coolvetica.ttf").plain());
  timeLabel_->run(forever(sequence(fadeTo(20, .35f), fadeTo(255, .35f))));
}

Label* ScoreBoard::addSide(Side& side, float markerX) {
  side.scoreLabel = addText(panel_, {.at = {side.sign * 58.5_u, -23_u}}, "0", digits(22_u, {182, 211, 51}));
  side.scoreLabel->name(side.sign < 0 ? "goals1" : "goals2");
  const float markerY[] = {-36.4_u, -25.8_u, -15.5_u};
  const char* markerName = side.sign < 0 ? "powers1" : "powers2";
  for (size_t i = 0; i < side.markers.size(); ++i)
    side.markers[i] =
        panel_->add<Sprite>({.at = {markerX, markerY[i]}, .height = 6_u, .hidden = true, .name = markerName}, atlas({265, 257, 6, 6}));
  const TextStyle style = look(10_u, ink::white, delegate()->match.tutorialMatch ? "grobold.ttf" : "forcetogrobold").plain().within(.175_h);
  return addText(panel_, {.at = {side.sign * 70_u, 1_u}, .anchor = side.sign < 0 ? engine::corner::left : engine::corner::right}, "",
                 style);
}

void ScoreBoard::reset() {
  if (warningIcon) warningIcon->pos(clockAt());
  if (goldenGoal) {
    std::exchange(goldBall_, nullptr)->remove();
    goldenGoal = false;
    background_->tint(plainFace);
    timeLabel_->text(randomLength_ ? "?" : "0");
  }
  setTime(0);
  setScore1(0);
  setScore2(0);
}

void ScoreBoard::show() {
  if (std::exchange(shown_, true)) return;
  engine::after(alive, .25f, [] { sound("popupOpen.wav"); });
  panel_->stopActions();
  panel_->run(engine::moveTo(boardShownAt(), .5f));
}

void ScoreBoard::hide() {
  if (!std::exchange(shown_, false)) return;
  panel_->stopActions();
  panel_->run(engine::moveTo(boardHiddenAt(), .5f));
}

float ScoreBoard::shownBottom() const { return background_->box().y + boardShownAt().y; }

void ScoreBoard::setTime(int seconds) {
  if (seconds == time_) return;
  time_ = seconds;
  lastTimeChange_ = engine::seconds();
  if (seconds < 0 || goldenGoal || randomLength_) return;
  const bool threeDigits = seconds > 99;
  timeLabel_->text(to_string(seconds));
  timeLabel_->scale(threeDigits ? .85f : 1);
  timeLabel_->anchor({.5f, threeDigits ? .525f : .5f});
}

int ScoreBoard::getSecondsPassedSinceLastTimeChange() const { return int(engine::seconds() - lastTimeChange_); }

void ScoreBoard::plusTime(int seconds) {
  using namespace engine;
  if (goldenGoal || !timeLabel_->visible()) return;
  constexpr Color orange{255, 153, 0};
  Node* holder = panel_->add<Node>({.at = clockAt()});
  addText(holder, {.at = {-.029_h, 0}}, "+", digits(22_u, orange));
  addText(holder, {.at = {.008_h, 0}}, to_string(seconds), digits(25_u, orange));
  timeLabel_->visible(false);
  holder->run(sequence(blink(5, 1), call([this] { timeLabel_->visible(true); }), removeSelf()));
  sound("player/item-red.wav");
}

void ScoreBoard::makeGold() {
  if (goldenGoal || !timeLabel_->visible()) return;
  goldenGoal = true;
  background_->tint(goldFace);
  if (warningIcon) warningIcon->pos(clockAt() + Vec2{0, 200_u});  // off the screen, because the golden ball takes its place
  sound("player/item-red.wav");
  goldBall_ = panel_->add<Sprite>({.at = clockAt(), .height = 21.25_u}, atlas(ballRegion(goldenBall)));
  timeLabel_->text("");
}

void ScoreBoard::rotateGoldBall(float dt) {
  if (goldBall_) goldBall_->turn(goldBall_->turn() + 60 * dt);
}

void ScoreBoard::setScore(Side& side, int goals) {
  if (std::exchange(side.score, goals) == goals) return;
  side.scoreLabel->text(to_string(goals));
  const float share = std::min(1.f, 22_u / side.scoreLabel->size().x);
  side.scoreLabel->scale({share, std::min(1.f, 1.4f * share)});  // a longer score shrinks more in width than in height
}

void ScoreBoard::setCountry(Side& side, const std::string& code) {
  const engine::TextureRef flag = GameManager::getCountryTexture(code);
  if (side.flag)
    side.flag->picture(flag);
  else
    side.flag = panel_->add<Sprite>({.at = {side.sign * 81_u, .75_u}, .width = 19_u}, flag);
}

// Three markers count to six: they come in white, then turn orange.
void ScoreBoard::setTicks(Side& side, int powers) {
  if (std::exchange(side.ticks, powers) == powers) return;
  for (int i = 0; i < 3; ++i) {
    side.markers[i]->visible(powers > i);
    side.markers[i]->tint(powers > i + 3 ? Color{243, 97, 0} : ink::white);
  }
}
