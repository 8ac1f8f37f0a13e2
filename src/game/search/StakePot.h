#pragma once

#include <array>

#include "core/Words.h"

class Vault;

// In a match for stakes, both stakes fly into the vault, and it begins to glow.
class StakePot : public Node {
 public:
  StakePot();
  void collect();  // both players are known
  void removeGlow();

  Vault* vault = nullptr;

 protected:
  void update(float dt) override;

 private:
  Node* addStake(bool user);
  void showStakes();
  void slideStakes(float x);
  void breathe(float k);
  void transfer(float k);
  void transferStep();
  void endTransfer();
  void putStakesAway();

  std::array<Node*, 2> stakes_{};
  std::array<Node*, 2> coins_{};
  std::array<Label*, 2> stakeLabels_{};
  Node *flash_ = nullptr, *flares_ = nullptr;
  int stake_, pot_, potRemaining_;
  const int stakeStep_, potStep_;
  int steps_ = 0;
  float transferStepClock = 0, flashSpeed_ = 0;
  bool transferRunning_ = false, flashGrowing_ = false;
};
