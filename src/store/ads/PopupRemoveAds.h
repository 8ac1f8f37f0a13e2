// Says how to remove advertisements, and goes to the home page if they are removed already. No screen opens it at present.
#pragma once

#include "ui/popups/PopupBase.h"

class PopupRemoveAds : public PopupBase {
 private:
  void build() override;
  void askWhetherRemoved();
};
