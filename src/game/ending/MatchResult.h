#pragma once

#include <array>
#include <optional>
#include <string>

class Json;

// How a match ended, as the server tells it.
struct MatchResult {
  enum class Reason { timeUp, playerPacketLoss, playerDisconnected, other };
  using Pair = std::array<int, 2>;  // side 1, side 2

  static MatchResult from(const Json& message);
  static int of(const Pair& pair, int side) { return pair[side == 2]; }
  static int leader(const Pair& pair);  // the side; 0 for neither

  Reason reason = Reason::timeUp;
  int won = 0;  // the side; 0 for a draw
  Pair score{};
  Pair extraGold{};  // for goals
  bool withoutPoint = false;
  std::optional<Pair> seriesFromServer{};
  std::optional<Pair> winsFromServer{};  // if sent, shown instead of `Series::wins`
};

// The games that two friends play until one of them has won `length`.
struct Series {
  std::optional<int> add(const MatchResult& result, int length);  // once it is decided: the side that has won it, or 0
  MatchResult::Pair wins{};
};
