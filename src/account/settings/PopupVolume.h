#pragma once

#include "ui/popups/PopupBase.h"

// The mute switch and the master volume; both take effect at once.
class PopupVolume : public PopupBase {
 private:
  void build() override;
};
