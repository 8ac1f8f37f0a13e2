// Tells how to be rid of advertisements, and finds out whether the account already is. No screen opens it at present.
#pragma once

#include "ui/popups/PopupBase.h"

class PopupRemoveAds : public PopupBase {
 private:
  void build() override;
  void askWhetherRemoved();
};
