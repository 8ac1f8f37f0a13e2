#pragma once

// What this device remembers of the player's matches against robots.

#include <string>

#include "Stored.h"

inline constexpr int robotsForBeginners = 3;

// Above 0, every search gets a robot; -1 for a player who is no beginner.
inline Stored<int> robotsToBeat() { return Stored<int>("defeatRobotsBeforeOnline", 0, Key::Scrambled); }

// Each win makes the next robot a little better. A defeat ends the row, and so does any result against a person.
inline Stored<int> robotWinsInARow() { return Stored<int>(Of::Account, "consecutiveRobotWins", 0, Key::Scrambled); }

// The results that the server has not answered yet, one a line.
inline Stored<std::string> robotMatchReports() { return Stored<std::string>(Of::Account, "offlineAIKillJSON", "", Key::Scrambled); }
