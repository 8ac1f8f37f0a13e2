// What the server's number of a bag's mission means: its text, and where it is played.
#pragma once

#include <optional>
#include <string>

#include "core/Stored.h"
#include "teams/service/Records.h"

struct TeamMission {
  enum class Place { nowhere, rooms, specialRooms, teammates };

  std::string text = "-";
  Place place = Place::nowhere;
  std::optional<int> league{};  // whose card the list shows first

  static TeamMission of(int missionId, int count);
};

// The server names only the mission in progress; those of the bags before it are remembered.
Stored<std::string> seenMissionText(BagTypeNew bag);
void forgetMissionsBut(int teamId, engine::Deadline endOfWeek);  // erases the stored texts if they are from another team or week
