// Asks for a promotion code. The server says what it gives, or why not.
#pragma once

#include "ui/popups/PopupBase.h"

class MyTextField;

class PopupPromotion : public PopupBase {
 private:
  void build() override;
  void submit(const std::string& code);

  MyTextField* field_ = nullptr;
};
