// The ball that now and then rolls onto the home page, or is shaken onto it. Keeping it in the air may bring gold.
#pragma once

#include <array>
#include <optional>

#include "BallFlight.h"

class KickBall : public Node {
 public:
  KickBall();
  void dropBall();  // does nothing if there is a ball already

 private:
  void tilted(float x, float y, float z);
  bool kick(const Touch& touch);
  void requestBallGold();
  void update(float dt) override;
  void showBall();

  BallFlight flight_;
  Node* ball_ = nullptr;  // points and stretches along its way, while the picture in it spins
  Sprite* picture_ = nullptr;
  Node* shadowHolder_ = nullptr;
  Sprite* shadow_ = nullptr;

  double shaking_ = 0;
  std::optional<std::array<float, 3>> lastTilt_;
};
