// Ends a cup match or a custom one: shows the result, books it, and offers to skip a level that was lost too often.
#pragma once

#include "ui/PopupBase.h"

class PopupCupGameEnd : public PopupBase {
 public:
  void setUp(int userSide, int p1Score, int p2Score);

 private:
  void build() override;
  void bookResult(int level, bool won);
  void addTitle(bool won);
  void addPlayer(int side, int level, bool won);
  void addScores();
  void addContinue();
  void addSkipOffer(Rect ground);
  void askToSkip(int price);
  void skip(int price);
  int userGoals() const { return userSide == 1 ? p1Score : p2Score; }
  int rivalGoals() const { return userSide == 1 ? p2Score : p1Score; }

  int userSide = 1;  // 1 left, 2 right
  int p1Score = 0, p2Score = 0;
};
