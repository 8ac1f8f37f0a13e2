#pragma once

#include "core/Words.h"

// The gold vault between the two players, with what it holds written on its door.
class Vault : public Node {
 public:
  Vault();
  void appear();
  void standFull();  // at once
  void showAmount(int gold) { counter->text(intFormat(gold)); }
  void showMultiplier(int factor);

  Node* heap = nullptr;
  Label* counter = nullptr;

 private:
  Sprite* door_ = nullptr;
};
