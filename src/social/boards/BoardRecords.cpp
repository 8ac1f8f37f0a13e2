#include "BoardRecords.h"

#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/Words.h"

namespace {

BoardPlayer readBoardPlayer(const Json& line) {
  BoardPlayer player{.id = line.text("user.id"), .username = line.text("user.username")};
  if (line.has("type")) player.style = GameManager::createStyleFromJSON(line.object("type"));
  return player;
}

// The server writes it in English or Turkish.
std::string membership(std::string text) {
  if (!LocalizationManager::getInstance()->arabic) return text;
  constexpr std::pair<const char*, const char*> units[]{{"months", "شهر"}, {"month", "شهر"}, {"days", "يوم"}, {"day", "يوم"}, {"ay", "شهر"},
                                                        {"years", "عام"},  {"year", "عام"},  {"yıl", "عام"},  {"gün", "يوم"}};
  for (const auto& [unit, arabic] : units) text = stringReplace(std::move(text), unit, arabic);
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
