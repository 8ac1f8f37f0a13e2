// Asks which colour the fans' jerseys are to have.
#pragma once

#include <functional>
#include <vector>

#include "ui/popups/PopupBase.h"

class ButtonImage;

class PopupColorSelection : public PopupBase {
 public:
  void setUp(std::function<void(int color)> chosen) { chosen_ = std::move(chosen); }  // runs if "Select" is tapped, with 1 to 10

 protected:
  void build() override;

 private:
  void selectColor(int index);

  std::function<void(int)> chosen_;
  std::vector<ButtonImage*> buttons_;
  Sprite* tick_ = nullptr;
  int selected_ = 0;
};
