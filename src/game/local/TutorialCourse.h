#pragma once

#include <string>

#include "core/Words.h"

struct Match;

// The training match: one task after the other, up to a real match. Outside the tutorial its hooks do nothing.
class TutorialCourse {
 public:
  enum class Step {
    none,
    moveRight = 10,
    moveLeft = 20,
    highKick = 30,
    afterHighKick,
    lowKick,
    afterLowKick,
    breakIce,
    afterIce,
    scoreAlone,
    scoredAlone,
    scoreAgainst = 40,
    usePower = 50,
    scoreWithPower = 60,
    realMatch = 70
  };

  explicit TutorialCourse(Match& match) : match_(match) {}
  void prepare();
  void step(float frames);
  void kicked(bool high);
  void powerUsed();
  void goalScored();
  bool goesOnAfterGoal();  // true: the next task begins, so there is no new kick-off
  bool trainsAlone() const { return tutorialStep != Step::none && tutorialStep < Step::scoreAgainst; }  // without an opponent
  bool practisesKicks() const { return tutorialStep >= Step::highKick && tutorialStep <= Step::lowKick; }
  void finish();

  Step tutorialStep = Step::none;

 private:
  void buildSigns();
  void showTutorialMessage(const std::string& text);
  void hideMessage();
  void done(Step next);
  void stepMoving();
  void pointAtButton(const Sprite* button);
  void pointAtPowers();
  void announce(Step next, const std::string& title, const std::string& message, void (TutorialCourse::*begin)());
  void beginOpponent();
  void beginPowers();
  void beginRealMatch();
  void countIn();

  Match& match_;
  float tutorialFrames_ = 0;
  Sprite* moveArea_ = nullptr;
  Label *message_ = nullptr, *messageGlow_ = nullptr;
};
