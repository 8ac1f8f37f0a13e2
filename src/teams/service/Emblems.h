// The pictures that stand for a bag or for a member's standing, wherever a team shows them.
#pragma once

#include "Records.h"

const char* bagPicture(BagTypeNew type);
const char* smallBagPicture(BagTypeNew type);
const char* roleMarkPicture(CaptainType role, bool bestMember);  // a leader's star, the best member's crown, or null
