// The layout of the friends list: headings, and below each its entries in two columns.
#pragma once

#include <string>
#include <vector>

#include "Friend.h"

enum class FriendHeading { none, allFriends, facebookFriends, requests, friends, otherPlayers, searchResult };

struct FriendLine {
  FriendHeading heading = FriendHeading::none;  // none: the line has `count` entries, from `first` on
  size_t first = 0;
  size_t count = 0;
  friend bool operator==(const FriendLine&, const FriendLine&) = default;
};

std::vector<FriendLine> placeFriends(size_t count, FriendHeading heading);
std::vector<FriendLine> placeSearchResults(const std::vector<Friend>& found);  // the server names the player's friends first
std::string titleOf(FriendHeading heading);
