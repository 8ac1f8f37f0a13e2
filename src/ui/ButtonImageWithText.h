// A button with a label on its picture.
#pragma once

#include "ButtonImage.h"

class ButtonImageWithText : public ButtonImage {
 public:
  explicit ButtonImageWithText(std::string font = "grobold.ttf");
  ButtonImageWithText(Art picture, std::string words, std::string font = "grobold.ttf");
  void setText(std::string words) { label->text(std::move(words)); }
  void labelFitH(float size);
  void setLabelOffset(Vec2 offset) { label->pos(offset); }
  void setLabelShadowColor(Color color);
  void setOpacity(int value);

  Label* label = nullptr;  // child of `holder`
};
