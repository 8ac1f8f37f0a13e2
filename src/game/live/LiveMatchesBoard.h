// The lobby's board: the running season, and the first rows of the live list, which it keeps fresh by itself.
#pragma once

#include "core/Words.h"

class ButtonImage;
struct LiveList;

class LiveMatchesBoard : public Node {
 public:
  enum class Unit { days = 1, hours, minutes };

  LiveMatchesBoard();
  void setSeasonNo(int season);
  void setRemainTime(int value, Unit unit);

  ButtonImage* tapArea = nullptr;  // its tap is left to the lobby

 private:
  void addHeading();
  void addButtons();
  void show(const LiveList& list);

  Label* seasonNoLabel = nullptr;
  Label* remainLabel = nullptr;
  Node* rowsNode = nullptr;
  Node* remainUnitNode = nullptr;
};
