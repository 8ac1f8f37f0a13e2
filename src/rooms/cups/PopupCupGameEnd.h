// The result of a cup match or a custom one, which is booked already. Offers to skip a level that was lost too often.
#pragma once

#include "core/FPlayerStyle.h"
#include "ui/popups/PopupBase.h"

class PopupCupGameEnd : public PopupBase {
 public:
  void setUp(int userSide, int p1Score, int p2Score);

 private:
  // What `ZebCupManager` knows of the match. It is copied, because `build` resets some of it.
  struct Outcome {
    int level;
    bool won;
    bool replay;  // as a custom match always is
    std::string rivalName;
    FPlayerStyle rivalStyle;
  };
  Outcome readMatch() const;

  void build() override;
  void addTitle(bool won);
  void addPlayer(int side, const Outcome& match);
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
