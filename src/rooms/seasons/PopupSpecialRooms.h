// The rooms with a rule of their own as a row of cards, the busiest first.
#pragma once

#include "PopupRooms.h"

class PopupSpecialRooms : public PopupRooms {
 public:
  PopupSpecialRooms() : PopupRooms(remembered_, Counts::kept) {}
  static void forget();  // call it when the account or the server changes, because others have other rooms

 private:
  void build() override;
  void showLeagues();
  void enter(int position) override;

  static Memory remembered_;
  static inline std::vector<Json> cachedLeagueList;
};
