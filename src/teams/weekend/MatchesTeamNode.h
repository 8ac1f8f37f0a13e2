// One team of the weekend's ranking as a row. Its origin is its left end, at half its height.
#pragma once

#include "core/Words.h"
#include "teams/service/MatchRecords.h"

struct LeaderLook {
  bool ownTeam = false;
  bool listMode = false;    // in the full leaderboard: with wins and losses, without honours
  bool crownAbove = false;  // above the winner's name instead of after it
};

class MatchesTeamNode : public Node {
 public:
  MatchesTeamNode(float width, const TeamMatchLeadersItem& team, LeaderLook how);
  void opensDetails();  // on a tap

  Sprite* background = nullptr;

 private:
  void addCrown(const Label& name, bool above);
  void addCount(float x, const char* icon, int count, Color color, float widest);

  int teamId;
};

// For a board of the best teams: its heading, and the place of each row. The origin of `in` is the middle of the board's upper edge.
Node* addBoardHeading(Node* in, const char* icon, std::string words, float widest);
Vec2 leaderRowPlace(const MatchesTeamNode& row, int index);
