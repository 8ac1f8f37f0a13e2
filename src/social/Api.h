// All that the rest of the game may know of this feature.
#pragma once

#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"

void startSocial();  // at launch: resets what belongs to the account when that ends
