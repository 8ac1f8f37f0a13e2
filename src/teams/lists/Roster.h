// What the lists of members and of applicants share: numbered rows of players, of which one may be taken out.
#pragma once

#include "teams/service/Records.h"
#include "ui/lists/CustomScrollNode.h"

// Its origin is in its middle. A tap on its left part opens the player's profile.
class RosterRow : public Node {
 public:
  RosterRow(float width, const TeamMember& member);
  void setPosition(int position);

  TeamMember member;
  Label* positionLabel = nullptr;

 protected:
  Rect plate_;
  Sprite* avatarFrame_ = nullptr;
};

class Roster : public CustomScrollNode {
 protected:
  void append(RosterRow* row);  // a child of `content`
  void takeOut(RosterRow* row);
  void update(float dt) override;

  std::vector<RosterRow*> rows;

 private:
  void setEnd();
};
