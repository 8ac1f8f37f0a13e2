// The pictures of the bags, and those that mark a team's leaders and its best member.
#pragma once

#include "Records.h"

const char* bagPicture(BagTypeNew type);
const char* smallBagPicture(BagTypeNew type);
const char* roleMarkPicture(CaptainType role, bool bestMember);  // a leader's star, the best member's crown, or null
