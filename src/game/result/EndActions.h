#pragma once

#include "core/Words.h"

class ButtonImage;
class PopupGameEnd;

// The buttons of a result, and where they lead.
class EndActions : public Node {
 public:
  explicit EndActions(PopupGameEnd& popup);
  void updateButtons();

 private:
  void addWaysOn();
  void addTeamShare();
  void addProfileArea(bool own);
  void addTeamArea(bool own);
  void takeScreenshot(ButtonImage* button);

  PopupGameEnd& popup_;
  ButtonImage* rematchButton_ = nullptr;
  ButtonImage* nextMatchButton_ = nullptr;
};
