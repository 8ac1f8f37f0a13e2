// The season's surprise bag: each one bought holds one of eleven things to wear.
#pragma once

#include "ui/popups/PopupBase.h"

class PopupSummerOffer : public OnlyPopup<PopupSummerOffer> {
 public:
  static constexpr int products = 11;

  static bool checkShowPopup() { return false; }  // it never comes by itself
  static bool initialize();                       // whether it is on offer; then `openPopup<PopupSummerOffer>()` may follow
  static std::string getProductTypeForIndex(int index);
  static int getProductIDForIndex(int index);
  static bool isProductOwned(int index);
  static bool areAllProductsOwned();

 private:
  void build() override;
  void purchase();
};
