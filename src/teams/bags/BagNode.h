// One of the three bags of the overview: lit while it is being filled, ticked once it is full.
#pragma once

#include "core/Words.h"
#include "teams/service/Records.h"

class BagNode : public Node {
 public:
  BagNode(BagTypeNew type, const BagDataNew& bags, float size, Fn tap);

 private:
  void animateBag();
  void fadeBag();

  Sprite* picture_ = nullptr;
  Label* nameLabel_ = nullptr;
};

inline bool isBagFull(BagTypeNew type, const BagDataNew& bags) { return bags.allBagsCompleted || type < bags.bagType; }
