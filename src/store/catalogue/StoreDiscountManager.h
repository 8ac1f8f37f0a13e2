// The items that are discounted now, and whether some are news to the player.
#pragma once

#include <string>
#include <vector>

struct DiscountedItem {
  std::string kind{};  // as the server names it
  int id = 0;
  int percent = 0;
};

class StoreDiscountManager {
 public:
  static StoreDiscountManager* getInstance();

  void addDiscountedItem(DiscountedItem item);  // unless it is owned
  void saveDiscountedItems();
  void removeItem(const std::string& kind, int id);
  float getItemDiscount(const std::string& kind, int id) const;  // 0 to 1
  int discountedPrice(const std::string& kind, int id, int price) const;

  bool newDiscountAvailable() const;
  void discountsSeen();
  void forget();  // also what is stored

  bool suppressNextNotice = false;  // the next list of discounts is no news
  std::vector<DiscountedItem> discountedItems;
};
