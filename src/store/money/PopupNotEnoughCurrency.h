// Says that gold or diamonds are short, and offers the ways to more.
#pragma once

#include <string>

#include "ui/popups/PopupBase.h"

class PopupNotEnoughCurrency : public PopupBase {
 public:
  PopupNotEnoughCurrency* setUp();
  void onXClose(Fn fn) { closeCallback = std::move(fn); }

  bool diamondMode = false;
  bool showFreeRoom = false;
  std::string message;  // translated; empty: the usual one

 protected:
  void build() override;

 private:
  void addHeading();
  void addChoice(float x, const char* picture, std::string words, Fn then);

  Fn closeCallback;
};

void openFreeRoom();  // the lobby's rooms at their first card, from any page
