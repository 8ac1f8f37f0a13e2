#pragma once

#include <optional>

struct Match;

// Holds play while somebody's connection is bad: decides when, shows the overlay, and lets that player's name blink.
class ConnectionHold {
 public:
  explicit ConnectionHold(Match& match) : match_(match) {}
  void decide(float dt);
  void show(float dt);
  void pretend();  // call it after a time in the background: holds a robot match for some seconds, as if it were online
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
