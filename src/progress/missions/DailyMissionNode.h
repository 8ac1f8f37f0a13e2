// One row of the missions board: the text, how far it is, and the button for its gold.
#pragma once

#include "MissionTable.h"

class ButtonImage;
class ButtonImageWithText;

class DailyMissionNode : public Node {
 public:
  explicit DailyMissionNode(DailyMission shown);
  static TextStyle textLook(float size, Vec2 box, bool completed);

  bool holdsGold() const { return mission.holdsGold(); }
  void stampTick();
  void disableLine();  // its gold is taken

  DailyMission mission;
  ButtonImage* rowButton = nullptr;
  ButtonImageWithText* miniRewardButton = nullptr;

 private:
  void addRewardButton(float x);
  void lookCollected(float seconds);

  Sprite* tickSprite = nullptr;
  Sprite* coinSprite = nullptr;
  Label* textLabel = nullptr;
  Label* progressLabel = nullptr;
};
