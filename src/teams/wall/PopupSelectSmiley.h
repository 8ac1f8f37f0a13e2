// The choice of a smiley for the wall.
#pragma once

#include "ui/popups/PopupBase.h"

class PopupSelectSmiley : public PopupBase {
 public:
  void setUp(std::function<void(int number)> selected) { onSmileySelected_ = std::move(selected); }

 private:
  void build() override;
  std::function<void(int)> onSmileySelected_;
};
