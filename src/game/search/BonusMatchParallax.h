#pragma once

#include <array>

#include "core/Words.h"

// The floor of a bonus match: dark stripes that run towards the horizon.
class BonusMatchParallax : public Node {
 public:
  BonusMatchParallax();
  void step(float dt);

 protected:
  void update(float dt) override { step(dt); }

 private:
  struct Stripe {
    Sprite* sprite;
    float depth;
  };
  std::array<Stripe, 11> stripes_{};  // from the horizon down
};
