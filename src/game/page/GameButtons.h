#pragma once

#include "Input.h"
#include "core/Words.h"

inline constexpr int dimmedButton = 50;  // opacity

Art gameButtonPicture(Button button, bool pressed);  // festive ones for those who own and want them
