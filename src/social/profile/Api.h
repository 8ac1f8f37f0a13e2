// Any player's profile, and the card that shows one.
#pragma once

#include "PlayerProfileCard.h"
#include "core/Words.h"

void showUserProfile(const std::string& userId);  // fetches behind the overlay, and takes the place of one that is open
