#pragma once

#include "core/Words.h"

// The colours of the user's country, waving behind the search screen.
class SeasonFlag : public Node {
 public:
  explicit SeasonFlag(bool sponsored);

 protected:
  void update(float dt) override;

 private:
  void createSeasonFlag(bool sponsored);
  void addWaveShader();

  Sprite* cloth_ = nullptr;
  float waveTime_ = 0;
  bool rising_ = true;
};
