// The announcements with their polls, and the bonuses for links and for coming back.
#pragma once

#include <set>

#include "standin/Subject.h"

namespace standin {

class News : public Subject {
 public:
  struct Announcement {
    std::string title{}, text{}, icon{}, button{}, action{}, link{};
    std::string question{};  // with answers: a poll
    std::vector<std::string> answers{};
    int winner = -1;
  };

  explicit News(World& world);
  void seed() override;
  int latestId() const { return int(announcements.size()); }

  std::vector<Announcement> announcements;  // the oldest first; the first has the id 1

 private:
  Body describe(int id, const Call& call);
  Answer grant(Player& player, const std::string& bonus);

  std::map<int, std::map<int, int>> votes_;  // by announcement and player
  std::map<int, std::set<std::string>> granted_;
};

}  // namespace standin
