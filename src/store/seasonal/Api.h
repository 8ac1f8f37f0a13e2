// What is sold for real money during a feast or a season only.
#pragma once

#include "PopupSpecialBundle.h"
#include "PopupSummerOffer.h"
