#pragma once

// What this device remembers of the player's matches against robots.

#include <string>

#include "Stored.h"

inline constexpr int robotsForBeginners = 3;

// Above 0, every search gets a robot; -1 for a player who is no beginner.
inline Stored<int> robotsToBeat() { return Stored<int>("defeatRobotsBeforeOnline", 0, Key::Scrambled); }

// A result that the server has not answered yet.
inline Stored<std::string> robotMatchReport() { return Stored<std::string>("offlineAIKillJSON", "", Key::Scrambled); }
