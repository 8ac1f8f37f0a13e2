// Everything that can be set for a room or a custom match: the choices of each setting, and its default.
#pragma once

#include <array>
#include <string>
#include <vector>

struct Option {
  std::vector<std::string> choiceLabels{};  // translated
  std::vector<double> choiceValues{};       // rising
  int selectedIndex = 0;
  bool longText = false;  // the labels are sentences

  double value() const { return choiceValues[size_t(selectedIndex)]; }
  int whole() const { return int(value()); }
  bool on() const { return value() > 0; }
  double choose(double x);  // selects the nearest choice, the lower one in a tie, and returns its value
};

// The server's names for the choices of these options, and for the skills.
inline constexpr std::array spectateNames{"everyone", "friends", "nobody"};
inline constexpr std::array gameModeNames{"normal", "fireball", "bomb", "randomPower", "noPowers"};

inline constexpr std::array skillKeys{"scale", "kick", "move", "jump"};
inline constexpr int mostPowerSlots = 5;

struct RoomOptions {
  explicit RoomOptions(bool againstBot);
  int roomFeature() const;  // that `rule` stands for; -1: none

  Option spectate;
  Option time, goalLimit, matches, goldenGoal, gameMode, stadium, goalArea;
  Option ball, gravity, ballSpeed, bounce, ballSize;
  Option powerSlots, powerSeconds, bombMin, bombMax;
  Option timeWasting, hits;
  Option skillsMode, skillSide;
  std::array<Option, skillKeys.size()> skillOptions;  // of the side that `skillSide` names
  Option difficulty, rule, behaviour, goal;
};
