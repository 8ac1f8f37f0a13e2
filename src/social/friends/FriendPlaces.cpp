#include "FriendPlaces.h"

#include <algorithm>

#include "core/Words.h"

namespace {

void addSection(std::vector<FriendLine>& lines, FriendHeading heading, size_t first, size_t end) {
  constexpr size_t columns = 2;
  lines.push_back({.heading = heading});
  for (size_t i = first; i < end; i += columns) lines.push_back({.first = i, .count = std::min(columns, end - i)});
}

}  // namespace

std::vector<FriendLine> placeFriends(size_t count, FriendHeading heading) {
  std::vector<FriendLine> lines;
  addSection(lines, heading, 0, count);
  return lines;
}

std::vector<FriendLine> placeSearchResults(const std::vector<Friend>& found) {
  const auto friends = size_t(std::ranges::find(found, false, &Friend::isFriend) - found.begin());
  std::vector<FriendLine> lines;
  if (friends > 0) addSection(lines, FriendHeading::friends, 0, friends);
  if (friends < found.size())
    addSection(lines, friends > 0 ? FriendHeading::otherPlayers : FriendHeading::searchResult, friends, found.size());
  return lines;
}

std::string titleOf(FriendHeading heading) {
  switch (heading) {
    case FriendHeading::allFriends:
      return tr("All Friends");
    case FriendHeading::facebookFriends:
      return tr("Facebook Friends");
    case FriendHeading::requests:
      return tr("Friend Requests");
    case FriendHeading::friends:
      return tr("Friends");
    case FriendHeading::otherPlayers:
      return tr("Other Players");
    case FriendHeading::searchResult:
      return tr("Search Result");
    case FriendHeading::none:
      break;
  }
  return "";
}
