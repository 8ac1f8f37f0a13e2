// The grid of crests. It reports each tap, and closes a moment after the first.
#pragma once

#include "ui/popups/PopupBase.h"

class ButtonImage;

class PopupSelectTeamLogo : public OnlyPopup<PopupSelectTeamLogo> {
 public:
  void setUp(int currentLogo, std::function<void(int logo)> onLogoSelected);

 private:
  void build() override;
  void addLogo(Node* row, int index);
  void mark(ButtonImage* button);

  int currentLogo_ = 0;
  std::function<void(int)> onLogoSelected_;
  ButtonImage* selectedButton_ = nullptr;
  Sprite* tickSprite_ = nullptr;
};
