#pragma once

#include <array>
#include <functional>

#include "match/Contact.h"
#include "match/Rules.h"

struct Flight {
  float x = 0, y = 0, vx = 0, vy = 0;
};

// The ball of a match on the device: its flight, and what boots and heads do to it. In field units and steps of 1/60 s.
// Online only its `Flight` and `frozen` are used: they hold what the match client shows.
class BallPhysics : public Flight {
 public:
  struct Pitch {
    match::Rules rules{};  // only the ball's speed, gravity, bounce and size are used
    float extraWidth = 0, extraHeight = 0;
    std::array<float, 2> crossbars{37, 37};  // left, right
  };
  struct Striker {
    int side = 1;
    match::Vec head{};
    float scale = 1, kickFactor = 1;
    bool frozen = false, inAir = false;
  };
  enum class Surface { ground, post };  // walls and the ceiling sound like the ground

  void step();
  void launch(Flight flight);
  void setLastServerTopPositions() { launch(*this); }  // the flight begins anew from here
  int ballParts(float speedX, float speedY, float frames) const;
  float ballGrowth() const;
  float grownReach2(float r2) const;
  float speed() const;

  bool kickReaches(const Striker& who) const;
  void kick(const Striker& who, bool high, bool fireShot);
  bool touchesHead(const Striker& who) const;
  void head(const Striker& who);
  bool save(int side, float scale, float coveredGoal);  // by that side's clone; false: out of its reach
  void resetJuggling() { juggleCounts_ = {}; }

  Pitch pitch;
  bool frozen = false, ballOnGround = false;
  std::function<void(Surface)> onBounce{};

 private:
  // Without `replay` the ball doesn't bounce: these return true if something is in its way. Its flight is then replayed with the bounce.
  bool stepBallPhysics(Flight& ball, float frames, bool replay);
  bool meetFloor(Flight& ball, float pull, bool replay);
  bool meetWalls(Flight& ball, bool replay);
  bool meetCrossbar(Flight& ball, Flight from, bool replay);
  void calculateServerBallPosition(float frames);

  float crossbar(float ballX) const { return pitch.crossbars[ballX >= 0]; }
  float ballFloor() const;
  float wall() const;
  float headReach2(const Striker& who) const;
  void juggle(int side, match::Vec& velocity);
  void rebound(match::Vec place, match::Vec velocity);
  void hit(Surface surface) const;

  Flight keyBall_;  // the ball at its last `launch`
  float keyFrames_ = 0;
  std::array<int, 2> juggleCounts_{};
};
