// What the player owns for a time: boosters and decorations of the stand.
#pragma once

#include "SpecialProductManager.h"
