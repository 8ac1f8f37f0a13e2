#include "ButtonImageWithText.h"

#include "core/LocalizationManager.h"

ButtonImageWithText::ButtonImageWithText(std::string font) {
  TextStyle style{.font = LocalizationManager::getInstance()->localizeFont(std::move(font)), .size = 0, .color = {0, 0, 0, 225}};
  label = holder->add<Label>("", style.shaded({247, 247, 60, 112}, {.0025_h, -.0025_h}));
}

ButtonImageWithText::ButtonImageWithText(Art picture, std::string words, std::string font) : ButtonImageWithText(std::move(font)) {
  init(std::move(picture));
  setText(std::move(words));
}

void ButtonImageWithText::labelFitH(float size) {
  label->fontSize(size);
  extraHitNode = label;
}

void ButtonImageWithText::setLabelShadowColor(Color color) { label->style(label->style().shaded(color, {.0025_h, -.0025_h})); }

void ButtonImageWithText::setOpacity(int value) {
  label->opacity(value);
  ButtonImage::setOpacity(value);
}
