// A row of figures, each in the player's outfit with one item swapped in: all of one kind, or all that are discounted.
#pragma once

#include <vector>

#include "Outfit.h"
#include "StoreTab.h"

class CosmeticTab : public TabTiles {
 public:
  CosmeticTab(const TabInfo& tab, const Outfit& outfit);
  explicit CosmeticTab(const Outfit& outfit);  // makes the tab of discounts

  int count() const override { return int(entries_.size()); }
  int start() const override { return start_; }
  void fill(Node* tile, int position) override;
  StoreOffer select(int position) override;
  void focus(Node* tile, bool on) override;
  float tileScale() const override { return 1.15f; }
  std::span<const int> newPositions() const override { return new_; }

  static void showVideoProgress(Node* tile, const Wearable& item);

 private:
  struct Entry {
    const ItemKind* kind;
    Wearable item;
  };

  StoreTab tab_;
  const Outfit& outfit_;
  std::vector<Entry> entries_;
  std::vector<int> new_;  // positions of the items that were new when the tab opened
  int start_ = 0;
};
