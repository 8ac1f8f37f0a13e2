#pragma once

#include "ui/popups/PopupBase.h"

// Ends the training match; its only way out is the sign-up.
class PopupTutorialEnd : public PopupBase {
 public:
  void setUp() { popup->closableByBackKey = false; }

 private:
  void build() override;
};
