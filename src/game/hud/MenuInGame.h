#pragma once

#include <functional>
#include <string>

#include "core/Words.h"

class ButtonImage;

// The settings tab in the upper left corner of a match, and the panel with sound and exit that it slides out.
// Add it at the centre of the frame.
class MenuInGame : public Node {
 public:
  MenuInGame();
  void onClick(std::function<void(std::string button, int value)> fn) { click_ = std::move(fn); }  // only ever gets ("exit", 0)
  void onToggle(std::function<void(bool open)> fn) { toggled_ = std::move(fn); }

  void toggle();  // calls `onToggle` first; `open` and `close` don't call it
  void open();
  void close();
  bool isOpen() const { return opened_; }
  void showButton();
  void hideButton();
  void onChange();  // updates the picture of the sound button

  // Matches can't be recorded here.
  void deactivateRecordButton() {}
  void setRecordButtonEnabled(bool /*on*/) {}

 private:
  Node* panel_ = nullptr;
  ButtonImage* muteButton_ = nullptr;
  ButtonImage* settingsButton_ = nullptr;
  std::function<void(std::string, int)> click_;
  std::function<void(bool)> toggled_;
  bool opened_ = false;
};
