// The news board and push notifications.
#pragma once

#include "NotificationManager.h"
#include "core/Stored.h"
#include "core/Words.h"

void openNews(int newCount = 0);  // fetches the news behind the overlay, and marks the first `newCount` cards as new
inline Stored<int> lastReadAnnouncement() { return Stored<int>(Of::Account, "prevAnnouncementID", -1); }  // its id; -1: never opened
