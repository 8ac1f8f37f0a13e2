#pragma once

#include "core/Words.h"

class EndView;

// The prize on its way from the vault to the winner, coin by coin. The rest of the result hides until it is over.
class PotPour : public Node {
 public:
  PotPour(EndView& view, bool diamonds, Fn done);

 protected:
  void update(float dt) override;

 private:
  void releaseCoin();
  void moveCoin(float frames);
  void finish();

  EndView& view_;
  Fn done_;
  Sprite* heap_;
  Sprite* coin_;
  Label* potLabel_;
  float clock_ = -30;  // in frames of 1/60 s
  float heapSize_ = 1;
  int potLeft_;
  int coinsReleased_ = 0;
};
