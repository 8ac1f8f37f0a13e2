// A second bundle for the feast: an outfit, diamonds and gold. No screen offers it at present.
#pragma once

#include "FeastPopup.h"
#include "ui/ButtonImage.h"

class PopupRamadanBundle : public FeastPopup {
 public:
  PopupRamadanBundle();
  static bool checkShowPopup();

 private:
  void addBundle() override;
  ButtonImage* addTile(const char* name, float x);
};
