// The zoomed wheel in the player's hand: it follows the finger, and a hand shows how until it is thrown.
#pragma once

#include "FortuneWheel.h"
#include "ThrowSampler.h"

class WheelThrow : public Node {
 public:
  WheelThrow(FortuneWheel& wheel, Fn thrown);  // add it at the centre of the frame
  void step(float dt);

 private:
  bool grab(const Touch& touch);
  void drag(const Touch& touch);
  void release(float speed);
  Vec2 fromHub(const Touch& touch) const;
  void createHandAnimation();

  FortuneWheel& wheel_;
  Fn thrown_;
  Node* handHolder_ = nullptr;
  Sprite* hand_ = nullptr;
  ThrowSampler sampler_;
  double clock_ = 0;
  float tilt_ = 0;
  float pendingRotation_ = 0;
  bool dragging_ = false;
  bool spinStarted_ = false;
};
