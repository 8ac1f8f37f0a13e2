// One bag at close sight: its mission, as far as it is known, and what it may hold.
#pragma once

#include "core/Words.h"
#include "teams/service/Records.h"

class BagView : public Node {
 public:
  BagView(Rect ground, BagTypeNew type, const BagDataNew& bags);

 private:
  void addMission(std::string text, bool done);
  void addPossibleRewards(const std::vector<const char*>& icons);

  Rect ground_;
};
