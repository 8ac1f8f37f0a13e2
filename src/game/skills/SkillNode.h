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
  void updateConfig();  // shows the price of a skip again, because it falls while the wait runs
  void updateTime();    // call it when the wait has been shortened
  void startWaiting(bool upgradingThis, bool justStarted);
  void stopWaiting();
  void finish() { state_ = State::finishing; }
  void prepareUpgrade() { state_ = State::celebrating; }
  void animateUpgrade();
  bool isOutOfDate() const;  // it shows another upgrade or another level than the record has

  bool canUpgrade() const { return state_ == State::idle && !complete(); }
  bool canSkip() const { return state_ == State::counting; }
  bool canCollect() const { return state_ == State::ready; }

  ButtonImage* upgradeButton = nullptr;
  ButtonImage* middleArea = nullptr;  // over the countdown
  ButtonImage* rowArea = nullptr;     // over picture, name and bar

 private:
  enum class State {
    idle,
    greyed,     // while another skill is upgraded
    counting,   // down to the end of its own
    ready,      // to be collected
    finishing,  // a skip or a collection is under way
    celebrating
  };
  bool ownUpgrade() const { return canSkip() || canCollect() || state_ == State::finishing; }
  bool complete() const { return shownMaxLevel_ == topSkillLevel; }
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
  void lightPip(int index);
  void endCelebration();

  const SkillType skill_;
  const float rowHeight_;
  int shownMaxLevel_ = 0;
  bool levelRequestPending_ = false;
  State state_ = State::idle;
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
