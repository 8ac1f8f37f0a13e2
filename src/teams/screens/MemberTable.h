// A table of the team's members: what each has done, under a heading for each column. A tap on a line opens the profile.
#pragma once

#include <optional>

#include "core/FPlayerStyle.h"
#include "core/Words.h"

class PopupBase;

struct MemberLine {
  struct Cell {
    std::string text;
    std::optional<Color> color{};
  };
  std::string userId;
  std::string name;
  FPlayerStyle style;
  std::vector<Cell> cells;  // up to four
};
PopupBase* openMemberTable(std::string title, std::vector<std::string> headings, std::vector<MemberLine> lines);
