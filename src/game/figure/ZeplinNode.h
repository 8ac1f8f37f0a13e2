#pragma once

#include "core/Words.h"

// An airship that tows a waving banner across the top of the screen, again and again. Add it at the centre of the frame.
class ZeplinNode : public Node {
 public:
  ZeplinNode();
  void resetValues(float scale, bool randomStart);  // prepares one crossing
  void addWaveShader(Sprite* sprite);
  void updateWaveState(float dt);

 protected:
  void update(float dt) override;

 private:
  Node* holder_ = nullptr;
  Sprite* banner_ = nullptr;
  Sprite* ship_ = nullptr;
  float speed_ = 0;  // below 0 to the left
  float endX_ = 0;
  float elapsed_ = 0;  // frames
  float waveTime_ = 0;
  bool waveRising_ = true;
  bool crossing_ = false;
};
