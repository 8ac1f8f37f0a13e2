#pragma once

#include "GoalPictures.h"

struct Match;

// A goal, the whistle after it, and the size of the two goals.
class Goals {
 public:
  explicit Goals(Match& match) : match_(match) {}
  void build();

  void goal(int score1, int score2);
  void announceScore(int score1, int score2);  // on the board, without any cheering
  float pushOnKickOff() const;                 // the ball's speed to the right, in a match on the device
  void resetBall();
  void resetHeads();
  void onEventRemoteResetPositions();
  void resetGame();  // for another match on this page

  void scaleGoalArea(int side, float scale);  // the pictures alone
  void sizeGoal(int side, float scale);       // the pictures, and the size that counts
  float baseGoalScale(int side) const;
  void setGoalStyle();  // the large stadium's

 private:
  void showGoal();
  void reportToMissions();
  void checkScoreObjective();
  void resetFigure(int side);
  void keepKicking();

  Match& match_;
  BySide<GoalPictures> pictures_;
};
