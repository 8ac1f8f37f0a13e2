#include "PopupCupMatches.h"

#include <algorithm>
#include <cmath>

#include "Api.h"
#include "CupProgress.h"
#include "core/AudioManager.h"
#include "core/UserSettings.h"
#include "game/figure/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/lists/SlideAxis.h"
#include "ui/popups/Dialogs.h"

namespace {

constexpr const char* wonStepPicture = "popup/zebcup/oval1.png";
constexpr const char* nextStepPicture = "popup/zebcup/oval2.png";
constexpr const char* lockedStepPicture = "popup/zebcup/oval4.png";

Alive::Token openLadder;

float stepPlace(int level) { return .42_h * float(level); }
float trackHeight() { return .04_h; }
float groundHeight() { return 1.485_h; }

void createStepNumberFromAtlas(int number, ButtonImage* step) {
  const std::string digits = to_string(number);
  const size_t count = digits.size();
  const float heightByCount[] = {.1_h, .08_h, .06_h};
  const float height = heightByCount[std::min(count, std::size(heightByCount)) - 1];
  for (size_t i = 0; i < count; ++i) {
    const int digit = digits[i] - '0';
    const float x = (float(i) - float(count - 1) / 2) * height / 2;
    step->holder->add<Sprite>({.at = {x, 0}, .height = height},
                              Art("popup/zebcup/numberAtlas.png", {75.f * float(digit % 4), 75.f * float(digit / 4), 75, 75}));
  }
}

}  // namespace

bool isCupLadderOpen() { return PopupCupMatches::isActive(); }

bool PopupCupMatches::isActive() { return bool(openLadder); }

void PopupCupMatches::setUp(int cup) {
  cup_ = cup;
  popup->pageStyle = true;
  popup->fullScreen = true;
}

void PopupCupMatches::build() {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  openLadder = alive;
  levels_ = cups.getNumberOfLevelsForCup(cup_);
  playedLevels_ = std::max(0, cups.getCupLevel(cup_));
  currentLevel_ = std::min(playedLevels_, levels_ - 1);
  advancing_ = std::exchange(cups.advanceLadder, false) && currentLevel_ > 0 && isNext(currentLevel_);

  addGround();
  strip_ = content()->add<SlideStrip>(SlideFeel{.over = .1_h, .keep = .9f, .travel = 5, .spring = .75f, .slack = .1_h, .mayTremble = true});
  strip_->axis.lo = -stepPlace(levels_);
  strip_->axis.at = currentLevel_ == 0 ? -.2_w : -stepPlace(currentLevel_);
  strip_->pos({strip_->axis.at, 0});
  addPrize();
  addPlayer();
  createOpponents();
  if (advancing_) walkOn();
}

void PopupCupMatches::step(float) { createOpponents(); }

void PopupCupMatches::addGround() {
  const float width = std::max(2.7_h, 1.06_w);
  content()->add<Sprite>({.z = -1, .width = width, .height = groundHeight()}, "popup/zebcup/bg2.png")->blend(engine::Blend::Copy);
  content()->add<Sprite>({.at = {0, trackHeight()}, .width = width * .951f, .height = .08_h}, "popup/zebcup/piece1.png");
  addButton(content(), {.at = {.5_w - 30_u, .5_h - 30_u}, .z = 999, .height = 42.3_u, .name = "close"}, "popup/zebcup/close.png",
            [this] { close(); });
}

void PopupCupMatches::addPrize() {
  auto* end = strip_->add<Node>({.at = {stepPlace(levels_), 0}});
  const auto letters = look(26_u, {254, 222, 50}).shaded({111, 53, 14}, {1_u, -2_u}).outlined(1.2_u, {111, 53, 14});
  const Label* reward = addText(end, {.at = {-15_u, .24_h}}, intFormat(ZebCupManager::getInstance()->getRewardForCup(cup_)), letters);
  end->add<Sprite>({.at = {reward->box().right() + .054_h, .234_h}, .height = 23_u}, "page/purchase/goldParticle.png");
  end->add<Sprite>({.at = {0, trackHeight()}, .height = .2_h}, "popup/zebcup/oval3.png");
  auto* trophy = end->add<Node>({.at = {0, -.2f * groundHeight()}});
  trophy->add<Sprite>({.at = {0, .03_h}, .height = .4_h}, "popup/searchmatch/goldFlash.png")->opacity(150);
  trophy->add<Sprite>({.height = .22_h}, "popup/zebcup/cup.png");
  fx::throb(trophy, 1, 1.13f, .3f);
}

void PopupCupMatches::addPlayer() {
  const float x = stepPlace(advancing_ ? currentLevel_ - 1 : currentLevel_);
  const float onTheScore = isNext(currentLevel_) ? 0 : .04_h;  // once all is won, the figure stands on the final's score
  playerHolder_ = strip_->add<Node>({.at = {x, .2f * groundHeight() + onTheScore}, .z = 1, .scale = .6_u, .name = "player"});
  auto* figure = playerHolder_->add<PlayerActor>()->init(0, false);
  figure->setStyle(UserSettings::getInstance()->getStyle());
  figure->animateForStore(false);
}

void PopupCupMatches::createOpponents() {
  const float middle = -strip_->axis.at;
  const float reach = .7_w;
  const int first = std::max(0, int(std::ceil((middle - reach) / stepPlace(1))));
  const int last = std::min(levels_ - 1, int(std::floor((middle + reach) / stepPlace(1))));
  removeLevelsOutside(first, last);
  for (int level = first; level <= last; ++level) {
    if (levelNodes_.contains(level)) continue;
    Node* node = strip_->add<Node>({.at = {stepPlace(level), 0}});
    levelNodes_[level] = node;
    addStep(node, level);
    addRival(node, level);
    if (level < playedLevels_) addScore(node, level);
  }
}

void PopupCupMatches::removeLevelsOutside(int first, int last) {
  for (auto shown = levelNodes_.begin(); shown != levelNodes_.end();) {
    if (shown->first >= first && shown->first <= last) {
      ++shown;
      continue;
    }
    shown->second->remove();
    shown = levelNodes_.erase(shown);
    ++removedCount_;
    if (removedCount_ % 10 == 0) engine::dropUnusedTextures();  // frees the outfits of the removed rivals
  }
}

void PopupCupMatches::addStep(Node* in, int level) {
  const bool won = level < playedLevels_;
  const char* picture = won ? wonStepPicture : lockedStepPicture;
  if (isNext(level) && !advancing_) picture = nextStepPicture;
  auto* place = in->add<Node>({.at = {0, trackHeight()}});
  const float height = level == currentLevel_ ? .19_h : .15_h;
  auto* button = addButton(place, {.height = height, .name = sformat("step %i", level + 1)}, picture, [this, level, won] {
    if (won)
      replayMatch(level);
    else if (!advancing_)
      gotoMatch(level);
  });
  if (isNext(level)) {
    if (advancing_) {
      openedStep_ = button->holder->add<Sprite>({.height = height}, nextStepPicture);
      openedStep_->opacity(0);
    }
    playMarker_ = place->add<Sprite>({.at = {0, -.14_h}, .z = -1, .height = .08_h, .hidden = advancing_}, "popup/zebcup/piece3.png");
    fx::throb(place, 1, 1.13f, .3f);
  } else if (!won) {
    button->disable();
  }
  createStepNumberFromAtlas(level + 1, button);
}

void PopupCupMatches::addRival(Node* in, int level) {
  const Place place{.at = {0, -.27f * groundHeight()}, .width = .25_h, .height = .4_h, .name = sformat("rival %i", level + 1)};
  auto* button = addButton(in, place, "nothing.png", [this, level] {
    if (isNext(level))
      gotoMatch(level);
    else
      replayMatch(level);
  });
  if (level > playedLevels_) button->disable();
  auto* rival = button->holder->add<PlayerActor>()->init(0, false);
  rival->setStyle(ZebCupManager::getInstance()->getRivalStyleForCupLevel(cup_, level));
  rival->setScale(.6_u);
  rival->setPosition({});
  rival->animateForStore(false);
  if (level > playedLevels_ || (isNext(level) && advancing_)) rival->enableDarkColor();
  if (isNext(level)) nextRival_ = rival;
}

void PopupCupMatches::addScore(Node* in, int level) {
  const auto goals = ZebCupManager::getInstance()->getMatchResult(cup_, level);
  if (goals == std::pair(0, 0)) return;
  auto* score = in->add<Node>({.at = {0, .18_h}});
  score->add<Sprite>({.height = .08_h}, "popup/zebcup/scoreBg.png");
  const bool skipped = goals == CupProgress::skipped;
  addText(score, {}, skipped ? tr("Skipped") : sformat("%i - %i", goals.first, goals.second),
          look(18_u, skipped ? ink::peach : ink::white).shaded({0, 0, 0, 125}, {1_u, -1_u}).within(skipped ? 54_u : 66_u));
  if (advancing_ && isNext(level + 1)) {
    setCascadeOpacity(score, 0);
    lastScore_ = score;
  }
}

void PopupCupMatches::walkOn() {
  setLeaving(true);
  const Vec2 nextStep{stepPlace(currentLevel_), playerHolder_->pos().y};
  playerHolder_->run(engine::sequence(engine::delay(.3f), engine::moveTo(nextStep, .3f), engine::call([this] { arrive(); })));
}

void PopupCupMatches::arrive() {
  advancing_ = false;
  setLeaving(false);
  sound("correct.wav");
  if (openedStep_) openedStep_->run(engine::fadeTo(255, .2f));
  if (playMarker_) playMarker_->visible(true);
  if (nextRival_) nextRival_->disableDarkColor();
  if (lastScore_) setCascadeOpacityWithAction(lastScore_.get(), 255, .2f);
}

void PopupCupMatches::setLeaving(bool on) {
  leaving_ = on;
  strip_->updates(!on);
}

void PopupCupMatches::gotoMatch(int level) {
  setLeaving(true);
  ZebCupManager& cups = *ZebCupManager::getInstance();
  cups.selectedCup = cup_;
  cups.gotoMatch(level);
}

void PopupCupMatches::replayMatch(int level) {
  if (leaving_) return;
  ZebCupManager& cups = *ZebCupManager::getInstance();
  cups.selectedCup = cup_;
  const std::string objective = cups.getObjectiveStringForLevel(level);
  confirm({.title = tr("Play Again"), .message = objective.empty() ? tr("Do you want to play this match again?") : objective},
          engine::guard(alive, [this, level] { gotoMatch(level); }));
}
