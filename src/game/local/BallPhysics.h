#pragma once

#include <array>
#include <functional>

#include "match/Contact.h"
#include "match/Rules.h"

// The ball of a match on the device: its flight, and what boots and heads do to it. In field units and steps of 1/60 s.
// Online only `x` to `vy` and `frozen` are used: they hold what the match client shows.
struct Flight {
  float x = 0, y = 0, vx = 0, vy = 0;
};

class BallPhysics : public Flight {
 public:
  struct Pitch {
    match::Rules rules{};  // of which the ball's speed, gravity, bounce and size count
    float extraWidth = 0, extraHeight = 0;
    std::array<float, 2> crossbars{37, 37};  // left, right
  };
  struct Striker {
    int side = 1;
    match::Vec head{};
    float scale = 1, kickFactor = 1;
    bool frozen = false, inAir = false;
  };
  enum class Surface { floor, wall, ceiling, post };

  void step();
  void setLastServerTopPositions();  // the flight begins anew from here
  int ballParts(float speedX, float speedY, float frames) const;
  float ballGrowth() const;
  float grownReach2(float r2) const;

  bool isBefore(const Striker& who) const;
  bool kickReaches(const Striker& who) const;
  void kick(const Striker& who, bool high, bool fireShot);
  bool touchesHead(const Striker& who) const;
  void head(const Striker& who);
  bool save(int side, float scale, float coveredGoal);  // by that side's clone; false: out of reach
  void resetJuggling() { juggleCounts_ = {}; }

  Pitch pitch;
  bool frozen = false, ballOnGround = false;
  std::function<void(Surface)> onBounce{};

 private:
  void fly(Flight& ball, float frames) const;
  bool stepBallPhysics(Flight& ball, float frames, bool replay);
  void calculateServerBallPosition(float frames);
  bool meetFloor(Flight& ball, float frames, bool replay);
  bool meetWalls(Flight& ball, bool replay);
  bool meetCrossbar(Flight& ball, Flight from, bool replay);
  void juggle(int side);
  void hit(Surface surface) const;

  Flight keyBall_;
  float keyFrames_ = 0;
  std::array<int, 2> juggleCounts_{};
};
