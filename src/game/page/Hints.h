#pragma once

#include <optional>

#include "core/Words.h"

struct Match;

// The bobbing arrow that points at something, and the tick or cross that says how a task went.
class Hints {
 public:
  explicit Hints(Match& match) : match_(match) {}
  void build();
  void showArrowAtPosition(Vec2 at, float rotation = 0);  // in the controls' layer; 0 points down
  void hideArrow();
  bool arrowShown() const;
  void arrowStep(float frames);

  void showTutorialTick(bool correct);
  void hideTick();
  bool lastTickWasCorrect() const { return tickKind_ == true; }
  void stepTutorialTick(float frames);

  Vec2 arrowAnchor{};

 private:
  Match& match_;
  float bob_ = 0, bobDirection_ = -1, tickFrames_ = 0;
  Sprite* tick_ = nullptr;
  std::optional<bool> tickKind_;
};
