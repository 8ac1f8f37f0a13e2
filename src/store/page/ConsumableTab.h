// The tabs for things that are used up or run out: packs of super powers, boosters, stadium items. Each is shown on a plinth.
#pragma once

#include <vector>

#include "StoreData.h"
#include "StoreTab.h"

class PowerPackTab : public TabTiles {
 public:
  explicit PowerPackTab(const std::string& startKey);
  int count() const override { return int(packs_.size()); }
  int start() const override { return start_; }
  void fill(Node* tile, int position) override;
  StoreOffer select(int position) override;

 private:
  std::vector<FGameItemInfo> packs_;
  int start_ = 0;
};

class SpecialProductTab : public TabTiles {
 public:
  SpecialProductTab(StoreTab tab, std::vector<StoreData::Product> products, int startIndex);
  int count() const override { return int(products_.size()); }
  int start() const override { return start_; }
  void fill(Node* tile, int position) override;
  StoreOffer select(int position) override;
  void moved(Node* tile) override;

 private:
  const FGameItemInfo& itemOf(const StoreData::Product& product) const;

  StoreTab tab_;
  std::vector<StoreData::Product> products_;
  int start_ = 0;
};

bool needsJerseyColor(int stadiumIndex);
