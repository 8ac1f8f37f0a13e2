#include "MatchResult.h"

#include <algorithm>

#include "core/Json.h"

namespace {

MatchResult::Reason reasonOf(const std::string& type) {
  using enum MatchResult::Reason;
  if (type == "TimeUp") return timeUp;
  if (type == "PlayerPacketLoss") return playerPacketLoss;
  return type == "PlayerDisconnected" ? playerDisconnected : other;
}

int countOf(const Json& json, std::string_view key) { return std::clamp(json.number(key), 0, 999'999); }

std::optional<MatchResult::Pair> pairOf(const std::vector<Json>& list) {
  if (list.size() != 2 || !list[0].isInteger() || !list[1].isInteger()) return {};
  return MatchResult::Pair{countOf(list[0], ""), countOf(list[1], "")};
}

}  // namespace

MatchResult MatchResult::from(const Json& message) {
  const int won = message.number("won");
  return {.reason = reasonOf(message.text("type")),
          .won = won == 1 || won == 2 ? won : 0,
          .score = {countOf(message, "p1Score"), countOf(message, "p2Score")},
          .extraGold = {message.number("extraGoldForGoals1"), message.number("extraGoldForGoals2")},
          .withoutPoint = message.flag("withoutpoint"),
          .seriesFromServer = pairOf(message.array("series")),
          .winsFromServer = pairOf(message.array("wins"))};
}

int MatchResult::leader(const Pair& pair) {
  if (pair[0] == pair[1]) return 0;
  return pair[0] > pair[1] ? 1 : 2;
}

std::optional<int> Series::add(const MatchResult& result, int length) {
  if (result.seriesFromServer)
    wins = *result.seriesFromServer;
  else if (result.won != 0)
    ++wins[result.won - 1];

  if (result.reason != MatchResult::Reason::timeUp) return MatchResult::leader(result.score);
  if (std::ranges::max(wins) >= std::max(length, 1)) return MatchResult::leader(wins);
  return {};
}
