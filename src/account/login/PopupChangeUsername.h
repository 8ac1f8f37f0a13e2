#pragma once

#include <string>

#include "ui/popups/PopupBase.h"

class ButtonImageWithText;
class MyTextField;

// Sells a new user name; in offline play it is free.
class PopupChangeUsername : public PopupBase {
 private:
  void build() override;
  void showPrice(ButtonImageWithText* button);
  void submit(const std::string& name);
  void renameOffline(const std::string& name);
  void renameOnline(const std::string& name);
  void announceAndLogInAgain();

  int price = 0;
  bool priceInGold = false;
  MyTextField* field_ = nullptr;
};
