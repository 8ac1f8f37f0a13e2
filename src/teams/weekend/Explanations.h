// The two popups that explain what a team can win, with what it would get now.
#pragma once

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class PopupTeamRewardsInfo : public PopupBase {
 protected:
  void build() override;
};

class PopupTeamChestInfo : public PopupBase {
 protected:
  void build() override;
};
