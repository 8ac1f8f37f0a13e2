#pragma once

#include <functional>
#include <string>

#include "core/Words.h"
#include "engine/Input.h"

// One line of text that the keyboard edits. Its field draws frame and cursor.
// Positions count characters.
class TextInput : public Label, private engine::TextClient {
 public:
  explicit TextInput(float fontSize);

  void setString(std::string text);
  const std::string& getString() const { return string_; }
  void setPlaceHolder(std::string hint);
  const std::string& getPlaceHolder() const { return hint_; }
  void setSecureTextEntry(bool on);  // a dot for each character

  void attachWithIME() { engine::attachKeyboard(this); }
  void detachWithIME();
  bool isAttached() const { return attached_; }
  size_t cursor() const { return cursor_; }

  // Set by the field that this input belongs to.
  std::function<std::string(const std::string& typed)> onInsert{};  // returns the part that is accepted
  Fn onReturn{};                                                    // instead of putting the keyboard away
  Fn onTab{};
  Fn onChanged{};  // text or cursor
  Fn onAttached{};
  Fn onDetached{};

 private:
  void insert(std::string_view utf8) override;
  void backspace() override;
  void control(int key) override;
  void attached() override;
  void detached() override;
  void erase(size_t character);
  void show();
  size_t length() const;

  std::string string_, hint_;
  size_t cursor_ = 0;
  bool attached_ = false;
  bool secure_ = false;
};
