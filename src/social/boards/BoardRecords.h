// The lines of the rankings and of a match history, as the server sends them in pages.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "core/Ask.h"
#include "core/FPlayerStyle.h"
#include "ui/lists/PageOf.h"

inline constexpr int boardPageSize = 10;
inline constexpr int mostBoardPages = 10'000'000;  // so that no rank overflows

struct BoardPlayer {
  std::string id{};
  std::string username{};
  std::optional<FPlayerStyle> style{};
};

struct RankedPlayer {
  BoardPlayer player{};
  std::vector<std::string> cells{};  // as they are shown
  bool x2point = false;
  int rank = 0;
};

struct ChampionsData {
  std::string username{};
  std::string country{};
  int count = 0;
};

struct UserMatchesData {
  struct Side {
    BoardPlayer player{};
    int score = 0;
  };
  int number = 0;
  Side first{};
  Side second{};
};

RankedPlayer readSeasonLine(const Json& line);
RankedPlayer readFanLine(const Json& line);
ChampionsData readChampion(const Json& line);
UserMatchesData readUserMatch(const Json& line);

template <class R>
PageOf<R> readPage(const Reply& reply, std::string_view list, int page, R (*read)(const Json&)) {
  PageOf<R> got{.page = page,
                .pages = std::clamp(reply.result.number("pager.pages"), 0, mostBoardPages),
                .ok = reply.ok && reply.result.isArray(list)};
  for (const Json& line : reply.result.array(list)) got.rows.push_back(read(line));
  return got;
}
