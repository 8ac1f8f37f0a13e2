#pragma once

#include "ui/ButtonImage.h"

class PopupConfirm;

// The tick box "Expand Search": opponents of any fan count, from the next request on.
class ExpandSearch : public ButtonImage {
 public:
  explicit ExpandSearch(engine::Weak<PopupConfirm>& question);  // set while the question is open, so that the screen can close it
  void slideIn();
  void slideOut();
  void showSecondsLeft(int seconds);  // until the choice takes effect; shown only after the player has made one

 private:
  void tapped();
  void toggle();

  Sprite* tick_ = nullptr;
  Label* caption_ = nullptr;
  engine::Weak<PopupConfirm>& question_;
  bool toggled_ = false;
};
