// What all screens that show a prize have in common.
#pragma once

#include "core/Words.h"

class ButtonImage;
class PopupBase;

// "Get Reward" pops in at the foot of the popup, and glows.
ButtonImage* addRewardButton(PopupBase* popup, Fn tap);
