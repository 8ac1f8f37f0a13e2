#pragma once

#include "Api.h"
#include "core/Stored.h"

// How strong the next robot is. After each new level the player meets easy robots until ten are beaten, then ten of
// about the same strength, then ever harder ones.
class RobotLadder {
 public:
  enum class Mode { Level, Easy, Same, Harder };

  Mode mode() const;
  SkillLevels nextRobot(const SkillLevels& player) const;
  void playerRose();
  void matchEnded(bool won);

 private:
  int pointsToSpend(int playerSum) const;

  Stored<int> easyLeft_{Of::Account, "giveEasyRobotCount", 0, Key::Scrambled};
  Stored<int> sameLeft_{Of::Account, "giveSameRobotCount", 0, Key::Scrambled};
  Stored<bool> harder_{Of::Account, "giveHarderRobot", false, Key::Scrambled};
  Stored<int> harderWins_{Of::Account, "giveHarderRobotWinCount", 0, Key::Scrambled};
};
