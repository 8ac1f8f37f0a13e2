#pragma once

#include "InputFilter.h"
#include "TextInput.h"

// What both text fields share: an edited line, the keyboard that a touch opens, a blinking cursor.
class TextField : public Node, public InputFilter {
 public:
  void setPriority(int priority) { touchLevel(priority); }
  void setTouchEnabled(bool on) { touchEnabled_ = on; }  // off: touches don't open the keyboard
  void updateCursor();                                   // call it after code has set the text, too

  TextInput* input = nullptr;
  Label* cursorMark = nullptr;
  Rect touchRect{};

 protected:
  explicit TextField(bool swallowsTouches);
  void makeInput(Node* in, float fontSize);
  void makeCursor(float fontSize, Vec2 scale, Color color);
  void onLeaving() override;
  virtual bool hits(const Touch& touch) const { return touchRect.contains(touch.in(*this)); }
  virtual void showText() = 0;  // and the cursor in it
  virtual void keyboardShown() = 0;
  virtual void keyboardGone() = 0;

 private:
  void goToNext();

  bool touchEnabled_ = true;
};
