#include "GenericTextField.h"

#include "core/Delegate.h"
#include "engine/Clock.h"
#include "ui/Make.h"

using namespace engine;

GenericTextField::GenericTextField() : TextField(true) {
  allowSpaces = cutToLength = true;
  overrun = false;
}

GenericTextField* GenericTextField::init(Label* shown) { return init(shown, shown->box()); }

GenericTextField* GenericTextField::init(Label* shown, Rect touchArea) {
  label = shown;
  touchRect = touchArea;
  placeholder = shown->text();
  const float size = shown->lineHeight() * shown->scale().y / 2;
  makeInput(this, size);
  input->visible(false);
  makeCursor(size, {2, 2}, {50, 50, 50, 120});
  pos(shown->pos());
  return this;
}

void GenericTextField::focus() {
  if (!delegate()->keyboardOpen) input->attachWithIME();
}

void GenericTextField::clear() {
  input->setString("");
  showPlaceholder();
  cursorMark->pos({label->box().w / 2, 0});
  fire(typed_);
}

void GenericTextField::showPlaceholder() {
  label->text(placeholder);
  label->opacity(150);
}

void GenericTextField::setCursorColor(Color color) { recolor(cursorMark, color); }

void GenericTextField::showText() {
  label->text(input->getString());
  label->opacity(255);
  cursorMark->pos(label->caret(int(input->cursor())) * label->scale());
  cursorMark->visible(showCursor && !ownCaret && input->isAttached());
  fire(typed_);
}

void GenericTextField::keyboardShown() {
  delegate()->keyboardOpened(.47_h + toScreen(pos()).y - 2 * label->box().h);
  fire(shown_);
}

void GenericTextField::keyboardGone() {
  delegate()->keyboardDismissed();
  // Waits a moment, because the code that closed the keyboard may still read the text as it was typed.
  after(alive, .02f, [this] {
    if (trimmed(label->text()).empty()) {
      showPlaceholder();
      input->setString("");
    }
    cursorMark->visible(false);
    fire(dismissed_);
  });
}
