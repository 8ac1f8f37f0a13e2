// A second bundle for the feast: an outfit, diamonds and gold. No screen offers it at present.
#pragma once

#include "ui/PopupBase.h"

class PopupRamadanBundle : public OnlyPopup<PopupRamadanBundle> {
 public:
  static bool checkShowPopup();

 private:
  void build() override;
};
