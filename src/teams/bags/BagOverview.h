// The three bags side by side, with the mission of the one being filled and the time that is left for it.
#pragma once

#include "core/Words.h"
#include "teams/service/Records.h"

class BagOverview : public Node {
 public:
  struct Taps {
    std::function<void(BagTypeNew)> bag;
    Fn playMission;
  };
  BagOverview(Rect ground, Label& title, const BagDataNew& bags, const std::string& mission, const Taps& taps);

 private:
  float bagX(BagTypeNew type) const;
  void addMission(std::string text, float y);
  void addProgress(const BagDataNew& bags);
  void addPlayButton(int contributionsLeft, Fn tap);
  Label* addTimeInHeader(Label& title);

  Rect ground_;
};

int contributionsLeft(const BagDataNew& bags);         // of the player, to the bag being filled
engine::Deadline bagTimeLeft(const BagDataNew& bags);  // for that bag, or until there are new ones
