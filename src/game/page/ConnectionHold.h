#pragma once

#include <optional>

struct Match;

// Play that is held for somebody's connection: when it is, the overlay, and whose name blinks.
class ConnectionHold {
 public:
  explicit ConnectionHold(Match& match) : match_(match) {}
  void decide(float dt);
  void show(float dt);
  void pretend();  // a robot match looks as an online one would after the background
  void lift();

  float pauseCountdown = 0;  // below 0: none is shown

 private:
  void showWarning(int troubledSide) const;  // 0: neither
  void blink();

  Match& match_;
  bool blinkRising_ = true;
  std::optional<float> fakePauseTime_;
  float blinkOpacity_ = 0, blinkHold_ = 0;
  int reportedProblemSide_ = 0;
};
