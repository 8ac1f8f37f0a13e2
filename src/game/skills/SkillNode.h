#pragma once

#include <array>

#include "Api.h"
#include "engine/Clock.h"

class ButtonImage;
namespace engine {
class Particles;
}

// One row of the skills page: the level in play, the bar of ten, and the button that upgrades, skips or collects.
class SkillNode : public Node {
 public:
  SkillNode(SkillType skill, float rowHeight);

  void updateLevel();
  void updatePriceColor(bool pulse);
  void updateConfig();  // the price of a skip falls while the wait runs
  void updateTime();    // the wait has been shortened
  void startWaiting(bool upgradingThis, bool justStarted);
  void stopWaiting();
  void prepareUpgrade();
  void animateUpgrade();
  bool isOutOfDate() const;  // it shows another upgrade or another level than the record has

  ButtonImage* upgradeButton = nullptr;
  ButtonImage* middleArea = nullptr;  // over the countdown
  ButtonImage* rowArea = nullptr;     // over picture, name and bar
  bool waiting = false;               // for its own upgrade, or greyed behind another's
  bool ownUpgrade = false;            // runs, or can be collected
  bool finishing = false;             // a skip or a collection is under way
  bool interactive = true;

 private:
  void addName(Vec2 splatter);
  void addBar(float left);
  void addUpgradeButton(float x);
  ButtonImage* addArea(Vec2 at, Vec2 size);
  void layOutName();
  void changeLevel(int by);
  void tintPips(Color tint);
  void showCaption(std::string words, float x, float widthShare);
  void showGoldPrice();
  void showSkipPrice();
  void addTimeLabel();
  void askIfReady();
  void readyForUpgrade();
  void reachedMax();
  void lightNewPip();
  void endCelebration();

  const SkillType skill_;
  const float rowHeight_;
  int shownMaxLevel_ = 0;
  bool levelRequestPending_ = false;
  bool reachedMaxLevel_ = false;
  engine::Backoff pauses_;
  std::array<Sprite*, topSkillLevel> pips_{};
  Label* nameLabel_ = nullptr;
  Label* levelLabel_ = nullptr;
  ButtonImage* levelDownButton_ = nullptr;
  ButtonImage* levelUpButton_ = nullptr;
  engine::Particles* upgradeParticles_ = nullptr;
  Sprite* upgradeIcon_ = nullptr;
  Sprite* arrowIcon_ = nullptr;
  Sprite* currencyIcon_ = nullptr;
  Sprite* lockLayer_ = nullptr;
  Label* priceLabel_ = nullptr;
  Node* badgeHolder_ = nullptr;
  Node* timeHolder_ = nullptr;
};
