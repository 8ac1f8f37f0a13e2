// Shown once after each season: who won it, and the user's own rank.
#pragma once

#include "ui/popups/PopupBase.h"

class PopupSeasonEnd : public PopupBase {
 public:
  void setUp(int ended) { season = ended; }

 private:
  void build() override;
  void addTitle();
  void fetchResults();
  void showNameAndCountry(const std::string& championName, const std::string& championCountry);
  void showTotalAndRank(int totalPlayers, int rank);

  int season = 0;
  Sprite* champion = nullptr;
};
