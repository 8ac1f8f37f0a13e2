#include "Make.h"

#include <algorithm>

#include "core/LocalizationManager.h"

TextStyle look(float size, Color color, std::string font) {
  TextStyle style{.font = LocalizationManager::getInstance()->localizeFont(std::move(font)), .size = size, .color = color};
  return style.shaded({15, 15, 15, 120}, {.003_h, -.003_h});
}

Label* addText(Node* in, Place place, std::string words, TextStyle style) {
  return in->add<Label>(std::move(place), std::move(words), std::move(style));
}

Label* addMessage(Node* in, Place place, std::string words, float size, Vec2 box) {
  TextStyle style = look(size).boxed(box);
  style.shrink = true;
  return addText(in, std::move(place), std::move(words), style);
}

namespace {

// Gives the size to the picture and not to the node, so that a label on the button keeps its own.
template <class B>
B* addFitted(Node* in, Place place, Ref<B> button, Fn tap) {
  const float w = std::exchange(place.width, 0), h = std::exchange(place.height, 0);
  if (place.anchor != engine::corner::own) button->pictureAnchor(std::exchange(place.anchor, engine::corner::own));
  if (w > 0 && h > 0)
    button->fitWH(w, h);
  else if (h > 0)
    button->fitH(h);
  else if (w > 0)
    button->fitW(w);
  if (tap) button->onTap([tap = std::move(tap)](ButtonImage*) { tap(); });
  return in->add(std::move(button), place);
}

}  // namespace

ButtonImage* addButton(Node* in, Place place, Art picture, Fn tap) {
  return addFitted(in, std::move(place), engine::make<ButtonImage>(std::move(picture)), std::move(tap));
}

ButtonImageWithText* addButton(Node* in, Place place, Art picture, std::string words, Fn tap) {
  auto* button = addFitted(in, std::move(place), engine::make<ButtonImageWithText>(std::move(picture), std::move(words)), std::move(tap));
  button->labelFitH(button->size().y * .35f);
  button->label->maxWidth(button->size().x * .75f);
  button->setLabelOffset(button->image->box().center() + Vec2{0, .06f * button->size().y});
  return button;
}

void recolor(Label* label, Color color) {
  TextStyle style = label->style();
  style.color = color;
  label->style(style);
}

void cover(Sprite* background) {
  const Vec2 frame = engine::frame(), size = background->size();
  if (size.x > 0 && size.y > 0) background->scale(std::max(frame.x / size.x, frame.y / size.y));
  background->blend(engine::Blend::Copy);
}
