// The players who ask to join, each with a button to accept and one to reject.
#pragma once

#include "Roster.h"

class RequestListScrollNode : public Roster {
 public:
  void addItems(const std::vector<TeamMember>& applicants);
  std::function<void(int left)> onAnswered{};

 private:
  void askToAccept(RosterRow* row);
  void askToReject(RosterRow* row);
  void answered(RosterRow* row);
};
