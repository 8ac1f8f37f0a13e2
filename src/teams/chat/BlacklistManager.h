// The words that nobody may use in a team's name, slogan or chat.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class BlacklistManager {
 public:
  static BlacklistManager* getInstance();            // with the packaged list
  explicit BlacklistManager(std::string_view file);  // a line feed before and after every word

  bool containsCurseWorld(std::string_view text) const;  // letter case counts
  std::string filterMessage(std::string text) const;     // asterisks in their place, in any letter case

 private:
  std::vector<std::string> words_;
};
