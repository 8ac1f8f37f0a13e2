#include "TextField.h"

#include <algorithm>

#include "core/AudioManager.h"
#include "ui/popups/Popup.h"

using namespace engine;

namespace {

void collectFields(const Node& in, std::vector<TextField*>& fields) {
  for (Node* node : in.children()) {
    if (auto* field = dynamic_cast<TextField*>(node)) fields.push_back(field);
    collectFields(*node, fields);
  }
}

}  // namespace

TextField::TextField(bool swallowsTouches) {
  // Closes the keyboard only when the finger lifts, because the page moves down then, and buttons must not slip from under a finger.
  // Without a keyboard on screen, a click into the field doesn't end typing.
  onTouch({.began = [this](const Touch& touch) { return input && input->isAttached() && (keyboardOnScreen || !hits(touch)); },
           .ended = [this](const Touch&) { input->detachWithIME(); }});
  onTouch({.began =
               [this](const Touch& touch) {
                 if (!touchEnabled_ || !input || input->isAttached() || !hits(touch)) return false;
                 input->attachWithIME();
                 return true;
               },
           .swallow = swallowsTouches});
}

void TextField::makeInput(Node* in, float fontSize) {
  input = in->add<TextInput>(fontSize);
  input->onInsert = [this](const std::string& typed) { return accepted(input->getString(), typed); };
  input->onTab = [this] { goToNext(); };
  input->onChanged = [this] { updateCursor(); };
  input->onAttached = [this] {
    keyboardShown();
    sound("but3.wav");
    updateCursor();
  };
  input->onDetached = [this] { keyboardGone(); };
}

void TextField::goToNext() {
  const Node* form = parent();  // the whole popup
  while (form->parent() && !dynamic_cast<const Popup*>(form)) form = form->parent();
  std::vector<TextField*> fields;
  collectFields(*form, fields);
  std::rotate(fields.begin(), std::ranges::find(fields, this) + 1, fields.end());
  const auto next = std::ranges::find_if(fields, [](const TextField* field) { return field->shown(); });
  if (next != fields.end()) (*next)->input->attachWithIME();
}

void TextField::makeCursor(float fontSize, Vec2 scale, Color color) {
  cursorMark = add<Label>({.hidden = true}, "|", TextStyle{.font = "sourcesans.ttf", .size = fontSize, .color = color});
  cursorMark->scale(scale);
  cursorMark->anchor({.2f, .5f});  // clear of the letter before it
  cursorMark->run(forever(sequence(fadeTo(255, .5f), fadeTo(0, .5f))));
}

void TextField::updateCursor() {
  const std::string text = cleaned(input->getString());
  if (text != input->getString()) input->setString(text);
  showText();
}

void TextField::onLeaving() {
  if (input) input->detachWithIME();
}
