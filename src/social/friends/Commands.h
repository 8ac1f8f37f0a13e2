// The lobby's commands about friends.
#pragma once

#include "core/Commands.h"

namespace command {
inline constexpr int addFriend = 7100;
inline constexpr int removeFriend = 7101;
inline constexpr int approveFriend = 7102;
inline constexpr int rejectFriend = 7104;
inline constexpr int friendRequestCount = 7109;
inline constexpr int friendList = 7114;  // with a name: a search
inline constexpr int friendRequests = 7115;
}  // namespace command
