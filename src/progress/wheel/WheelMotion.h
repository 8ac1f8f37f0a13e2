// How a wheel turns: it runs freely until the server has named a section, and then comes to rest on that one.
// Angles are degrees, clockwise. Speeds are degrees in 1/60 s; a positive one makes the rotation fall.
#pragma once

#include <functional>

class WheelMotion {
 public:
  static constexpr int sections = 12;

  void turnBy(float delta, float k);  // within k frames
  void coast(float k);

  void startSpinning(float speed);
  void changeSpeedForDesiredOutcome(int section);
  bool hasStopped() const;
  int sectionAtPointer() const;

  float rotation = 0;  // 0 to 360
  float spinSpeed = 0;
  float pointerAngle = 0;  // the pegs on the rim push it aside
  bool pointerActive = false;
  std::function<void()> ticked;  // a peg has passed

 private:
  enum class Phase { Loose, Waiting, Aimed, OnTarget };

  void coastOneFrame(float k);
  void tick(float before, float k);
  void movePointer(float k);
  float getFinalRotationForSpeed(float speed) const;
  bool isOnTargetRotationForStop(float at) const;

  Phase phase_ = Phase::Loose;
  int targetSection_ = 0;
  bool growing_ = false;  // whether the rotation grows; a spin keeps the direction of its throw
  int pegSide_ = 0;       // the sign of the deflection while a peg presses the pointer
  float tickCooldown_ = 0;
};
