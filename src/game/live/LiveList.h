// The server's list of rooms that wait for a guest and of matches being played.
#pragma once

#include <array>
#include <optional>

#include "core/Words.h"

class Json;

struct LiveRoom {
  int64_t id = 0;
  bool locked = false;
  std::string name{};
  std::string owner{};
  std::string mode{};
  bool timed = false;
  int time = 90;
  int goalLimit = 0;
  bool largeStadium = false;
  std::optional<int> players{};

  std::string details() const;  // its owner and its rules, in a line
};

struct LiveMatch {
  int64_t id = 0;
  std::array<int, 2> goals{};
  std::array<std::string, 2> names{};
  bool golden = false;
  int second = 0;
  int watching = 0;
  bool watchable = false;
  std::string room{};
};

struct LiveList {
  std::vector<LiveRoom> rooms{};
  std::vector<LiveMatch> matches{};

  static LiveList read(const Json& result);
  // Fetches the list for `show`, at once and then every few seconds, while the owner lives.
  static void watch(Alive::Token owner, std::function<void(const LiveList&)> show);
};

namespace ink {
inline constexpr Color liveClock{90, 180, 255}, liveSeats{120, 230, 90};
}
