// A single bag: its mission, if that is known, and its possible rewards.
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
