// The player's friends, and their screen.
#pragma once

#include "FriendManager.h"

void updateFriendCounts();  // of the friends screen, if it is open
void confirmAddFriend(const std::string& username, Fn yes);
void addPresenceDot(Node* in, Vec2 left, float height, bool busy);  // after the name of a player who is online
