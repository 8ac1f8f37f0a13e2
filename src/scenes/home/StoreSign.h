// The neon sign on the home page that leads to the store. Its origin is its foot.
#pragma once

#include "ui/ButtonImage.h"

class StoreSign : public ButtonImage {
 public:
  StoreSign();
  void addNewItemBadge();  // a second call does nothing

 private:
  void addLamps();
  void flicker();

  bool hasBadge_ = false;
};
