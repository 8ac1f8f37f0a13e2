#pragma once

#include <functional>
#include <string>

#include "Dialogs.h"

// Asks for one line of text; any character but a space may be typed.
class PopupTextInput : public PopupBase {
 public:
  PopupTextInput* setUp(const std::string& title, const std::string& message, const std::string& buttonText, int maxLength);
  std::function<void(const std::string&)> onSubmit{};  // once the popup is gone

 protected:
  void build() override;

 private:
  LineLook line_;
};
