#include "BlacklistManager.h"

#include <algorithm>

#include "core/Words.h"
#include "engine/Files.h"

BlacklistManager* BlacklistManager::getInstance() {
  static auto* instance = new BlacklistManager(engine::readFile("BLACKLIST"));
  return instance;
}

BlacklistManager::BlacklistManager(std::string_view file) {
  size_t from = 1;
  for (size_t end = file.find('\n', from); end != file.npos; end = file.find('\n', from)) {
    if (end > from) words_.emplace_back(file.substr(from, end - from));  // an empty word would be in every text
    from = end + 1;
  }
}

bool BlacklistManager::containsCurseWorld(std::string_view text) const {
  return std::ranges::any_of(words_, [text](const std::string& word) { return text.find(word) != text.npos; });
}

std::string BlacklistManager::filterMessage(std::string text) const {
  constexpr size_t longestMask = 14;
  for (auto word = words_.rbegin(); word != words_.rend(); ++word)
    text = filteredStringReplace(std::move(text), *word, std::string(std::min(word->size(), longestMask), '*'));
  return text;
}
