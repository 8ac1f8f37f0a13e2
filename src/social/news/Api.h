// The news board, and what reaches the game from outside.
#pragma once

#include "NotificationManager.h"
#include "core/Stored.h"
#include "core/Words.h"

void openNews(int newCount = 0);  // fetches behind the overlay; so many of the first cards are marked as new
inline Stored<int> lastReadAnnouncement() { return Stored<int>(Of::Account, "prevAnnouncementID", -1); }  // its id; -1: never opened
