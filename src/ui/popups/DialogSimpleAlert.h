#pragma once

#include "PopupBase.h"
#include "ui/ButtonImageWithText.h"

// The standard message box: a title, a message, and one button that closes it.
class DialogSimpleAlert : public PopupBase {
 public:
  static DialogSimpleAlert* show(std::string title, std::string message, Fn closed = {});
  DialogSimpleAlert* setUp();
  void setTitle(std::string text);
  void setMessage(std::string text);
  void setButtonTitle(std::string text);

  bool blueStyle = false;  // for the offline cups
  ButtonImageWithText* button = nullptr;
  Label *titleLabel = nullptr, *messageLabel = nullptr;

 protected:
  void build() override;

 private:
  std::string title_, message_, buttonTitle_;
};
