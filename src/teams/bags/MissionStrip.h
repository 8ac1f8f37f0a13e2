// A mission's text on its dark strip, both at `at`.
#pragma once

#include "core/Words.h"

Label* addMissionStrip(Node* in, Vec2 at, float height, std::string text);
