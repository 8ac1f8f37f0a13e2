#pragma once

#include "TextField.h"

// A framed box for one line; longer text slides along with the cursor. Give it its size first.
class MyTextField : public TextField {
 public:
  MyTextField();
  void setFormSize(float w, float hBox);
  void alignLeft();
  void enableSmallTouchArea();  // leaves room for a button at its right end
  void enableFlash();           // pulses while the field is empty and not in use
  void flashOnce();             // points at a wrong entry
  void makeGreen();
  void submitOnReturn(Fn submit);  // but not on a phone, where that key puts the keyboard away

  Fn returnCallback{};  // takes the return key; otherwise that puts the keyboard away
  Fn detachCallback{};

 protected:
  void showText() override;
  void keyboardShown() override;
  void keyboardGone() override;

 private:
  Sprite *form_ = nullptr, *border_ = nullptr, *flash_ = nullptr;
  std::string savedPlaceholder_;
  float textX_ = 0, scrollX_ = 0;
};
