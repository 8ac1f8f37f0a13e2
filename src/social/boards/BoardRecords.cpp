#include "BoardRecords.h"

#include "core/GameManager.h"
#include "core/Words.h"

namespace {

BoardPlayer readBoardPlayer(const Json& line) {
  BoardPlayer player{.id = line.text("user.id"), .username = line.text("user.username")};
  if (line.has("type")) player.style = GameManager::createStyleFromJSON(line.object("type"));
  return player;
}

// The server writes "3 months", or "3 ay" in Turkish, whatever the player's language.
std::string membership(const std::string& text) {
  const size_t blank = text.find(' ');
  if (blank == std::string::npos) return text;
  const std::string count = text.substr(0, blank);
  const std::string unit = text.substr(blank + 1);
  auto is = [&](auto... names) { return ((unit == names) || ...); };
  if (is("day", "days", "gün")) return count == "1" ? tr("%s day", count) : tr("%s days", count);
  if (is("month", "months", "ay")) return count == "1" ? tr("%s month", count) : tr("%s months", count);
  if (is("year", "years", "yıl")) return count == "1" ? tr("%s year", count) : tr("%s years", count);
  return text;
}

}  // namespace

RankedPlayer readSeasonLine(const Json& line) {
  return {.player = readBoardPlayer(line),
          .cells = {intFormat(line.number("points")), intFormat(line.number("win")), to_string(line.number("lose")),
                    to_string(line.number("draw"))},
          .x2point = line.flag("x2point")};
}

RankedPlayer readFanLine(const Json& line) {
  return {.player = readBoardPlayer(line),
          .cells = {intFormat(line.number("supporters")), intFormat(line.number("matches")), to_string(line.number("winrate")) + "%",
                    membership(line.text("membersince"))}};
}

ChampionsData readChampion(const Json& line) { return {line.text("user.username"), line.text("user.country"), line.number("count")}; }

UserMatchesData readUserMatch(const Json& line) {
  auto side = [](const Json& player) { return UserMatchesData::Side{readBoardPlayer(player), player.number("score")}; };
  return {line.number("no"), side(line.object("player1")), side(line.object("player2"))};
}
