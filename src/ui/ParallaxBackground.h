#pragma once

#include <string>

#include "core/Words.h"

// A background that moves against the tilt of the device. Add it at the centre of the page or popup.
class ParallaxBackground : public Node {
 public:
  ParallaxBackground* setup(const std::string& file);  // fills the frame, with a margin to move in
  ParallaxBackground* setup();                         // an empty node to put things on; moves without limits

  Node* background = nullptr;
  Node *nearLayer = nullptr, *farLayer = nullptr;  // optional: they move two thirds and one third as far

 protected:
  void update(float dt) override;

 private:
  void finalizeSetup();
  void tilted(Vec2 tilt);
  Vec2 limit_{}, target_{}, place_{};
  bool calibrate_ = true;
  bool free_ = false;
};
