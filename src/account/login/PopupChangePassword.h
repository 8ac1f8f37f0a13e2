#pragma once

#include <string>

#include "ui/popups/PopupBase.h"

class MyTextField;

// Sets a new password. It asks for no old one: most players never saw theirs.
class PopupChangePassword : public PopupBase {
 private:
  void build() override;
  void submit(const std::string& password);

  MyTextField* field_ = nullptr;
};
