#pragma once

#include "PopupBase.h"
#include "ui/ButtonImageWithText.h"

// A help panel; its text shrinks until it fits.
class PopupInfo : public PopupBase {
 public:
  static PopupInfo* show(std::string title, std::string message);
  PopupInfo* setUp();
  void setTitle(std::string text);
  void setMessage(std::string text);
  void setButtonTitle(std::string text);

  ButtonImageWithText* button = nullptr;
  Label *titleLabel = nullptr, *messageLabel = nullptr;

 protected:
  void build() override;

 private:
  void determineFontSizeForArea();
  std::string title_, message_, buttonTitle_;
};
