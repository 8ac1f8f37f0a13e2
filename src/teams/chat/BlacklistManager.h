// The words that nobody may use in a team's name, slogan or chat.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class BlacklistManager {
 public:
  static BlacklistManager* getInstance();            // with the packaged list
  explicit BlacklistManager(std::string_view file);  // a line feed before and after every word

  bool containsCurseWorld(std::string_view text) const;  // case-sensitive
  std::string filterMessage(std::string text) const;     // replaces the words with asterisks; ignores case

 private:
  std::vector<std::string> words_;
};
