#include "PopupSeasonEnd.h"

#include <algorithm>

#include "Api.h"
#include "Commands.h"
#include "core/Ask.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "social/boards/Api.h"
#include "ui/Make.h"

namespace {

const char* englishOrdinalEnding(int n) {
  constexpr const char* endings[] = {"th", "st", "nd", "rd"};
  const bool teen = n / 10 % 10 == 1;
  return endings[teen || n % 10 > 3 ? 0 : n % 10];
}

}  // namespace

bool checkShowSeasonEnd(int runningSeason) {
  UserSettings& user = *UserSettings::getInstance();
  const bool isNew = runningSeason > 1 && runningSeason > user.season;
  user.setSeason(runningSeason);
  if (isNew) openPopup<PopupSeasonEnd>(runningSeason - 1);
  return isNew;
}

void PopupSeasonEnd::build() {
  content()->add<Sprite>({.z = -1, .height = 1_h}, "popup/com/bg-new-title2.png");
  addButton(content(), {.at = {205_u, 150_u}, .height = 53_u, .name = "close"}, "button/close.png", [this] { close(); });
  addTitle();
  champion = content()->add<Sprite>({.at = {0, -80_u}, .height = 76.5_u}, "popup/seasonend/champion.png");
  addButton(content(), {.width = 300_u, .height = 120_u}, "nothing.png", [this] {
    close();
    openLeaderboard("last");
  });
  content()->scale(.8f);
  fetchResults();
}

void PopupSeasonEnd::addTitle() {
  const LocalizationManager& language = *LocalizationManager::getInstance();
  Node* title = content()->add<Node>({.at = {0, 117_u}, .scale = language.russian || language.spanish ? .75f : .9f});
  auto letters = [](Color color) { return look(30_u, color).shaded({15, 15, 15, 120}, {2_u, -2_u}).within(170_u); };
  const float gap = addText(title, {}, to_string(season), letters(ink::peach))->size().x / 2 + 10_u;
  const float reading = language.arabic ? -1 : 1;
  auto addWord = [&](const char* word, float side) {
    addText(title, {.at = {side * gap, 0}, .anchor = side < 0 ? engine::corner::right : engine::corner::left}, tr(word),
            letters(ink::white));
  };
  addWord("Season", -reading);
  addWord("Ended", reading);
}

void PopupSeasonEnd::fetchResults() {
  ask(alive, command::playerRank, {{"season", "last"}}, [this](const Reply& reply) {
    if (reply.ok) showTotalAndRank(reply.result.number("players"), reply.result.number("rank"));
  });
  ask(alive, command::seasonBoard, {{"season", "last"}, {"board", "top5"}}, [this](const Reply& reply) {
    const std::vector<Json> best = reply.result.array("leaderboard");
    if (reply.ok && !best.empty() && best[0].isObject("user"))
      showNameAndCountry(best[0].text("user.username"), best[0].text("user.country"));
  });
}

void PopupSeasonEnd::showNameAndCountry(const std::string& championName, const std::string& championCountry) {
  const Vec2 at = champion->pos();
  content()->add<Sprite>({.at = at + Vec2{133_u, -10_u}, .height = 36_u}, GameManager::getCountryTexture(championCountry));
  addText(content(), {.at = at + Vec2{-60_u, -8_u}, .anchor = engine::corner::left}, championName, look(26_u).within(165_u));
}

// The numbers stand in one column, their words in the next; the line with the longer words is centred.
void PopupSeasonEnd::showTotalAndRank(int totalPlayers, int rank) {
  Node* lines = content()->add<Node>();
  float longestWords = -1;
  auto addLine = [&](float y, std::string number, std::string words) {
    auto letters = [](Color color, float width) { return look(28_u, color).shaded({15, 15, 15, 120}, {.005_h, -.005_h}).within(width); };
    const Rect left = addText(lines, {.at = {0, y}, .anchor = engine::corner::right}, std::move(number), letters(ink::gold, 130_u))->box();
    const Rect right =
        addText(lines, {.at = {10_u, y}, .anchor = engine::corner::left}, std::move(words), letters(ink::white, 230_u))->box();
    if (right.w >= longestWords) lines->pos({-(left.x + right.right()) / 2, 0});
    longestWords = std::max(longestWords, right.w);
  };
  if (rank < 1) return addLine(15_u, intFormat(totalPlayers), tr("total players"));
  const LocalizationManager& language = *LocalizationManager::getInstance();
  addLine(40_u, intFormat(totalPlayers), language.turkish ? "oyuncu arasında" : tr("total players"));
  // In "th place", the part before the space is the ending of the number.
  const std::string words = tr("th place");
  const size_t blank = words.find(' ');
  if (blank == std::string::npos) return addLine(0, intFormat(rank), words);
  std::string ending = language.english ? englishOrdinalEnding(rank) : words.substr(0, blank);
  if (language.french && rank == 1) ending = "re";
  addLine(0, intFormat(rank) + ending, words.substr(blank + 1));
}
