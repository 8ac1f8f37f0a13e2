// The opening of the home page's full bag, whose three prizes the server names meanwhile.
#pragma once

#include "BagReveal.h"

class BagPicture;

class TimedBagReveal : public BagReveal {
 public:
  void setUp(Fn gone);  // `gone` runs however the popup ends

 private:
  void build() override;
  ButtonImage* addBag() override;
  void showBagOpen() override;
  Sprite* bagImage() const override;
  Item newItem(Node* holder, size_t slot) override;
  void allArrived() override;
  void closed() override;
  void reportToMissions();

  BagPicture* picture_ = nullptr;
  int shown_ = 0;  // how many prizes the player has seen
  bool unreported_ = false;
};
