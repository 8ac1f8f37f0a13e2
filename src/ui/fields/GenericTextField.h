#pragma once

#include "TextField.h"

// Makes a label of the screen editable: its text becomes the placeholder. Add the field to the label's parent.
class GenericTextField : public TextField {
 public:
  GenericTextField();
  GenericTextField* init(Label* shown);
  GenericTextField* init(Label* shown, Rect touchArea);  // in the label's parent's space
  void focus();                                          // opens the keyboard, unless it is open
  std::string getText() const { return trimmed(input->getString()); }
  void clear();
  void hideCursor() { showCursor = false; }
  void setCursorColor(Color color);
  void onTyped(Fn fn) { typed_ = std::move(fn); }
  void onKeyBoardShown(Fn fn) { shown_ = std::move(fn); }
  void onKeyBoardDismissed(Fn fn) { dismissed_ = std::move(fn); }

  Label* label = nullptr;
  std::string placeholder;
  bool showCursor = true;
  bool ownCaret = false;  // the screen draws it

 protected:
  bool hits(const Touch& touch) const override { return touchRect.contains(touch.in(*parent())); }
  void showText() override;
  void keyboardShown() override;
  void keyboardGone() override;

 private:
  void showPlaceholder();
  Fn typed_, shown_, dismissed_;
};
