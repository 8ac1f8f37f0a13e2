// What the store asks the server before it shows a tab: the owned items, the stock of super powers and, until they have come, the special
// products.
#pragma once

#include <optional>
#include <vector>

#include "core/Busy.h"
#include "core/Words.h"

class Json;

class StoreData {
 public:
  struct Product {
    int index;  // in the catalogue of boosters or of stadium items
    int price;  // in diamonds
  };

  void refresh(Fn ready);  // under the loading overlay; takes the place of one that still runs
  bool pageReady() const { return ready_; }
  bool specialListLoaded() const { return specialListLoaded_; }

  std::vector<Product> boosters;  // those on sale
  std::vector<Product> stadiumItems;

 private:
  void takeProducts(const std::vector<Json>& products);

  Alive refresh_;
  std::optional<Busy> overlay_;
  int missing_ = 0;
  bool ready_ = false;
  bool specialListLoaded_ = false;
};
