#include "TextInput.h"

#include "engine/Keys.h"
#include "ui/Make.h"

#include <algorithm>

namespace {

constexpr const char* mask = "•";
constexpr Color hintColor{255, 255, 255, 100};

std::string joined(const std::vector<std::string>& letters, size_t count) {
  std::string text;
  for (size_t i = 0; i < std::min(count, letters.size()); ++i) text += letters[i];
  return text;
}

}  // namespace

TextInput::TextInput(float fontSize) : Label("", {.font = "droidsans.ttf", .size = fontSize}) {}

size_t TextInput::length() const { return characters(string_).size(); }

void TextInput::setString(std::string text) {
  string_ = std::move(text);
  cursor_ = attached_ ? std::min(cursor_, length()) : length();
  show();
}

void TextInput::setPlaceHolder(std::string hint) {
  hint_ = std::move(hint);
  show();
}

void TextInput::setSecureTextEntry(bool on) {
  secure_ = on;
  show();
}

void TextInput::show() {
  std::string shown = string_.empty() ? hint_ : string_;
  if (secure_ && !string_.empty()) {
    shown.clear();
    for (size_t i = length(); i > 0; --i) shown += mask;
  }
  recolor(this, string_.empty() ? hintColor : ink::white);
  text(std::move(shown));
}

void TextInput::detachWithIME() {
  if (attached_) engine::attachKeyboard(nullptr);
}

void TextInput::insert(std::string_view utf8) {
  const size_t end = utf8.find('\n');
  std::string typed(utf8.substr(0, end));
  if (!typed.empty()) {
    if (onInsert) typed = onInsert(typed);
    if (typed.empty()) return;  // a line break after a refused text is ignored, too
    std::string text = string_;
    text.insert(joined(characters(text), cursor_).size(), typed);
    cursor_ += characters(typed).size();
    setString(std::move(text));
    engine::fire(onChanged);
  }
  if (end == std::string_view::npos) return;
  if (onReturn)
    engine::fire(onReturn);
  else
    detachWithIME();
}

void TextInput::erase(size_t character) {
  auto letters = characters(string_);
  letters.erase(letters.begin() + std::ptrdiff_t(character));
  setString(joined(letters, letters.size()));
}

void TextInput::backspace() {
  if (cursor_ == 0) return;
  erase(--cursor_);
  engine::fire(onChanged);
}

void TextInput::control(int key) {
  switch (key) {
    case engine::keycode::home:
      cursor_ = 0;
      break;
    case engine::keycode::end:
      cursor_ = length();
      break;
    case engine::keycode::left:
    case engine::keycode::right: {
      const bool toLeft = caret(int(length())).x < caret(0).x;  // as an Arabic line is read
      if ((key == engine::keycode::left) != toLeft)
        cursor_ -= cursor_ > 0;
      else
        cursor_ += cursor_ < length();
      break;
    }
    case engine::keycode::del:
      if (cursor_ < length()) erase(cursor_);
      break;
    case engine::keycode::tab:
      return engine::fire(onTab);
    default:
      return;
  }
  engine::fire(onChanged);
}

void TextInput::attached() {
  attached_ = true;
  cursor_ = length();
  engine::fire(onAttached);
}

void TextInput::detached() {
  attached_ = false;
  engine::fire(onDetached);
}
