#include "MyTextField.h"

#include <algorithm>

#include "core/Delegate.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"

using namespace engine;

MyTextField::MyTextField() : TextField(false) { form_ = add<Sprite>("form/form.png"); }

void MyTextField::setFormSize(float w, float hBox) {
  form_->stretch(w, hBox);
  border_ = add<Sprite>({.hidden = true}, "form/formBorder.png");
  border_->scale(form_->scale());
  border_->tint(ink::peach);
  if (flash_) flash_->scale(form_->scale());

  makeInput(add<Clip>(clipShape(.92f * w, hBox)), hBox / 2);
  input->onReturn = [this] {
    if (returnCallback)
      fire(returnCallback);
    else
      input->detachWithIME();
  };
  makeCursor(hBox / 2, {2, 1}, {});
  touchRect = {-w / 2, -.75f * hBox, w, 1.5f * hBox};
}

void MyTextField::alignLeft() {
  input->anchor(corner::left);
  textX_ = -.45f * form_->box().w;
  updateCursor();
}

void MyTextField::enableSmallTouchArea() { touchRect.w = .8f * form_->box().w; }

void MyTextField::enableFlash() {
  flash_ = add<Sprite>("form/formFlash.png");
  flash_->scale(form_->scale());
  flash_->opacity(0);
  flash_->run(forever(sequence(fadeTo(50, .5f), fadeTo(0, .5f))));
}

void MyTextField::flashOnce() {
  auto* flash = add<Sprite>("form/formFlash.png");
  flash->scale(form_->scale());
  flash->opacity(50);
  flash->run(sequence(blink(3, .5f), removeSelf()));
}

void MyTextField::makeGreen() { form_->picture("form/formGreen.png"); }

void MyTextField::submitOnReturn(Fn submit) {
  if (keyboardOnScreen) return;
  returnCallback = [this, submit = std::move(submit)] {
    input->detachWithIME();  // or the next press would send it again, even from beneath a waiting screen
    submit();
  };
}

void MyTextField::showText() {
  const float half = .45f * form_->box().w, wide = input->size().x;
  const float left = textX_ - wide * input->anchor().x, cursor = textX_ + input->caret(int(input->cursor())).x;
  scrollX_ = std::clamp(scrollX_, -half - cursor, half - cursor);
  scrollX_ = wide > 2 * half ? std::clamp(scrollX_, half - left - wide, -half - left) : 0;  // no gap at either end
  input->pos({textX_ + scrollX_, 0});
  cursorMark->pos({cursor + scrollX_, 0});
}

void MyTextField::keyboardShown() {
  delegate()->keyboardOpened(.5_h + pos().y);
  border_->visible(true);
  savedPlaceholder_ = input->getPlaceHolder();
  input->setPlaceHolder("");
  if (flash_) flash_->visible(false);
  cursorMark->visible(true);
}

void MyTextField::keyboardGone() {
  if (flash_ && input->getString().empty()) flash_->visible(true);
  input->setPlaceHolder(savedPlaceholder_);
  border_->visible(false);
  cursorMark->visible(false);
  delegate()->keyboardDismissed();
  updateCursor();
  fire(detachCallback);
}
