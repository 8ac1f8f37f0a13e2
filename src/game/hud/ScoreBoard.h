#pragma once

#include <array>
#include <string>

#include "core/Words.h"

// The strip at the top of a match: names, flags, goals, clock and the powers left. It knows only what it is told.
class ScoreBoard : public Node {
 public:
  ScoreBoard();
  void reset();
  void show();
  void hide();
  float shownBottom() const;  // its lower edge once it has slid in, in own space

  void setTime(int seconds);
  int getSecondsPassedSinceLastTimeChange() const;
  void plusTime(int seconds);  // blinks in place of the clock for a second
  void makeGold();             // golden goal
  void rotateGoldBall(float dt);

  void setScore1(int goals) { setScore(sides_[0], goals); }
  void setScore2(int goals) { setScore(sides_[1], goals); }
  int getScore1() const { return sides_[0].score; }
  int getScore2() const { return sides_[1].score; }
  void setName1(std::string name) { name1Label->text(std::move(name)); }
  void setName2(std::string name) { name2Label->text(std::move(name)); }
  void setCountry1(const std::string& code) { setCountry(sides_[0], code); }
  void setCountry2(const std::string& code) { setCountry(sides_[1], code); }
  void setP1Ticks(int powers) { setTicks(sides_[0], powers); }
  void setP2Ticks(int powers) { setTicks(sides_[1], powers); }

  Label* name1Label = nullptr;
  Label* name2Label = nullptr;
  Sprite* warningIcon = nullptr;  // for a poor connection; none in cups and the tutorial
  bool goldenGoal = false;

 private:
  struct Side {
    float sign = 0;  // -1 on the left
    int score = 0;
    int ticks = 0;
    Label* scoreLabel = nullptr;
    Sprite* flag = nullptr;
    std::array<Sprite*, 3> markers{};  // from the bottom up
  };
  void addFace();
  void addClock();
  Label* addSide(Side& side, float markerX);  // returns the name's label
  void setScore(Side& side, int goals);
  void setCountry(Side& side, const std::string& code);
  void setTicks(Side& side, int powers);

  std::array<Side, 2> sides_{Side{.sign = -1}, Side{.sign = 1}};
  Node* panel_ = nullptr;
  Sprite* background_ = nullptr;
  Sprite* goldBall_ = nullptr;
  Label* timeLabel_ = nullptr;
  int time_ = 0;
  double lastTimeChange_ = -1e9;  // long ago
  bool randomLength_ = false;
  bool shown_ = false;
};
