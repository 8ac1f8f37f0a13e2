#pragma once

#include "MatchStage.h"
#include "match/Rules.h"

// What a power does to a figure, a goal or the ball.
struct PowerEvent {
  match::Item power;
  int player = 1;             // the side that it affects
  bool naturalPower = false;  // a freeze from the referee
};

// The super powers in play. On the device they are applied and timed here; online the match client says what to show.
class MatchPowers {
 public:
  explicit MatchPowers(Match& match) : match_(match) {}

  void offlineUseItemForPlayer(int side, match::Item power);
  void onEventPlayerAction(const PowerEvent& event);
  void useRandPower();
  void refreshRandomPower();
  void showDiamondSpecialItems(int secondsLeft, bool offer, int count = 0);
  void playNews(bool goodForUser) const;

  void enableBomb();
  void explodeBall();
  void touchBomb(int side);  // sets off the other side's bomb
  void freezeBall(float seconds);
  void unFreezeBall();
  void makeClone(int side);
  void killClone(int side);
  void goInvisible(int side, float seconds);
  void showSpecialEffect(Vec2 at);

  void countDown(float dt);  // on the device: frozen ball, goal sizes, clones
  void burnFuse(float dt);   // likewise
  void blinkBomb(float frames);
  void animateExplosion(float frames);

  float bombFuse = 0, bombFuseStart = 0, bombRespawnDelay = 0;
  int bombOwner = 0;
  float moveReverseTimer = 0;  // runs for 10 seconds after the user has used that power
  BySide<float> goalScaleTime;

 private:
  void changeGoal(int side, float scale);
  float drawFuse() const;
  float duration() const;

  Match& match_;
  float bombBlinkPhase_ = 0, explosionFrames_ = 0, ballFreezeTime_ = 0;
  size_t nextSizeUpParticle_ = 0;
  int lastRandomPower_ = 0;
};
