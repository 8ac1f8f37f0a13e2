// The team's bags: all three, a single one, or the notice why they cannot be filled now.
#pragma once

#include "TeamMission.h"
#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class PopupTeamBag : public PopupBase {
 public:
  static constexpr BagTypeNew overview = BagTypeNew::single;
  void setUp(BagTypeNew type) { type_ = type; }

 protected:
  void build() override;

 private:
  Sprite* addGround(const char* picture);
  void showNotice(bool teamTooSmall);
  void showBags();
  void openBag(BagTypeNew type);
  void playMission();

  BagTypeNew type_ = overview;
  BagDataNew bags_;
  TeamMission mission_;
};
