#pragma once

#include "StadiumBackdrop.h"

// A player's name in letter cards on a rope over his half of the stand; sign: -1 on the left, 1 on the right.
void addNameTag(Node* in, const Stand& stand, const std::string& name, int jersey, float sign);
