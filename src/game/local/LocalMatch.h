#pragma once

#include "BallPhysics.h"
#include "Pitch.h"

struct Match;

// A match that the device plays itself, in steps of 1/60 s: cups, robots and the tutorial. It keeps the clock and the score.
class LocalMatch {
 public:
  explicit LocalMatch(Match& match) : match_(match) {}
  void begin();  // sets up the opponent, the clock and the score
  void step();
  void clearAway();  // after the final whistle of a cup match or the tutorial

  void setScores(int score1, int score2);    // everywhere that they are kept and shown
  void endMatch() { secondsLeft = -.001f; }  // at the next step
  void failObjective();                      // which ends the match

  float secondsLeft = noTimeLimit;
  float goalPauseFrames = 0;  // until the next whistle
  float elapsedTime = 0;      // the clock of a match without a limit

 private:
  void runClock();
  void showClock();
  void stepPlayerPhysics(int side);
  void stepClone(int side);
  void checkScheduleJump();
  void pushApart();
  void keepInField();
  void stepBall();
  void stepOfflinePlayer(int side);
  BallPhysics::Striker striker(int side) const;
  void kick(int side);
  bool header(int side);
  void touched(int side);
  void cloneSave(int side);
  void freeWedgedBall();
  void checkGoal();
  void afterGoalPause();

  Match& match_;
  int stepCounter_ = 0;
  bool stuckBall_ = false;
};
