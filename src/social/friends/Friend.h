// A friend, somebody who asks to be one, or a player found by name.
#pragma once

#include <string>

#include "core/FPlayerStyle.h"

struct Friend {
  std::string id{};
  std::string username{};
  std::string country{};
  int onlineStatus = 0;  // the higher, the further up in the list
  bool online = false;
  bool busy = false;
  bool isFriend = false;
  bool requestSent = false;
  bool isFacebookFriend = false;
  std::string facebookName{};
  std::string facebookId{};
  FPlayerStyle style{};
};
