// The season's leagues as a row of cards: the way into a ranked match.
#pragma once

#include "PopupRooms.h"

class PopupSeasonRooms : public PopupRooms {
 public:
  PopupSeasonRooms() : PopupRooms(remembered_, Counts::fresh) {}

 private:
  void build() override;
  void showLeagues(const Json& result);
  void enter(int position) override;
  void turnAwayFromAmateurs();

  static Memory remembered_;
  int amateurIndex = -1;
};
