// A team as a row: rank, crest, name, members and fans. Its origin is at its left end.
#pragma once

#include "core/Words.h"
#include "teams/service/Records.h"

class TeamNode : public Node {
 public:
  TeamNode(float width, const Team& team, bool highlighted, Fn tap);

 private:
  void addName(const Team& team, float left);
  void addMemberCount(const Team& team, bool highlighted);
  void addFans(const Team& team);
  void setPressed(bool pressed);

  Rect plate_;
  Color accent_;
  Color plain_;
  Sprite* lock_ = nullptr;
  Label* note_ = nullptr;
};

std::string memberCountText(int members);  // "12/24"
std::string fanCountText(int fans);        // "-" for none
