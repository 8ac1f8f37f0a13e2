#include "StoredLines.h"

#include <algorithm>
#include <sstream>

std::vector<std::string> StoredLines::all() const {
  std::vector<std::string> lines;
  std::istringstream text(text_);
  for (std::string line; std::getline(text, line);) lines.push_back(line);
  return lines;
}

void StoredLines::add(const std::string& line) {
  const std::string before = text_;
  text_ = before.empty() ? line : before + "\n" + line;
}

bool StoredLines::remove(const std::string& line) {
  std::vector<std::string> lines = all();
  const auto found = std::ranges::find(lines, line);
  if (found == lines.end()) return false;
  lines.erase(found);
  std::string text;
  for (const std::string& left : lines) text += (text.empty() ? "" : "\n") + left;
  text_ = text;
  return true;
}
