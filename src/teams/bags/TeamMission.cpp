#include "TeamMission.h"

#include <algorithm>
#include <cmath>

#include "Api.h"
#include "core/MatchSetup.h"
#include "core/Words.h"

namespace {

using Where = TeamMission::Place;

struct MissionRoom {
  const char* name;
  Where place;
  int league;
};
constexpr MissionRoom missionRooms[] = {
    {"Arena", Where::specialRooms, leagueId::noPowers}, {"Fire Ball", Where::specialRooms, leagueId::fireball},
    {"Chaos", Where::specialRooms, leagueId::chaos},    {"Random Item", Where::specialRooms, leagueId::randomItem},
    {"Bomb Room", Where::specialRooms, leagueId::bomb}, {"Star", Where::rooms, leagueId::star},
    {"Legend", Where::rooms, leagueId::legend},         {"Champions", Where::rooms, leagueId::champions},
};

struct RoomMissions {
  const char* text;
  int ids[std::size(missionRooms)];  // room by room; 0 = none
};
constexpr RoomMissions roomMissions[] = {
    {"Score %d goals in XXX room", {1, 2, 4, 5, 56, 6, 36, 37}},
    {"Play %d matches in XXX room", {8, 9, 10, 11, 57, 12, 38, 39}},
    {"Win %d matches in XXX room", {14, 15, 16, 17, 58, 18, 40, 41}},
    {"Get %d points in XXX room", {20, 21, 22, 23, 59, 24, 42, 43}},
    {"Win %d matches in XXX room with at least 2 score difference", {29, 30, 31, 33, 60}},
    {"Win %d matches in XXX room with at least 3 score difference", {46, 47, 48, 49, 61}},
    {"Win %d matches in XXX room with at least 5 score difference", {51, 52, 53, 54, 62}},
};

struct AnyRoomMission {
  int id;
  const char* text;
};
constexpr AnyRoomMission anyRoomMissions[] = {
    {13, "Play %d matches in total"},
    {19, "Win %d matches in total"},
    {25, "Get %d points in total"},
    {26, "Use %d super powers in total"},
    {28, "Win %d matches without allowing any goals"},
    {34, "Win %d matches with at least 2 score difference"},
    {50, "Win %d matches with at least 3 score difference"},
    {55, "Win %d matches with at least 5 score difference"},
};

Stored<int> teamOfMissions() { return Stored<int>(Of::Account, "missionTeam"); }
Stored<double> weekOfMissions() { return Stored<double>(Of::Account, "missionWeekEnd"); }  // its end, in hours since the epoch

}  // namespace

TeamMission TeamMission::of(int missionId, int count) {
  constexpr int goalsInSpecialRooms = 7;
  constexpr int matchesWithTeammates = 35;
  if (missionId < 1) return {};
  if (missionId == goalsInSpecialRooms) return {tr("Score %d goals in Special Rooms", count), Place::specialRooms, 0};
  if (missionId == matchesWithTeammates) return {tr("Play %s matches with your teammates", intFormat(count)), Place::teammates};
  for (const auto& [id, text] : anyRoomMissions)
    if (id == missionId) return {tr(text, count), Place::rooms};
  for (const auto& [text, ids] : roomMissions)
    if (const int* found = std::ranges::find(ids, missionId); found != std::end(ids)) {
      const MissionRoom& room = missionRooms[found - ids];
      return {stringReplace(tr(text, count), "XXX", tr(room.name)), room.place, room.league};
    }
  return {};
}

Stored<std::string> seenMissionText(BagTypeNew bag) {
  if (bag == BagTypeNew::bronze) return Stored<std::string>(Of::Account, "mission1Text");
  if (bag == BagTypeNew::silver) return Stored<std::string>(Of::Account, "mission2Text");
  return Stored<std::string>(Of::Account, "mission3Text");
}

void forgetMissionsBut(int teamId, engine::Deadline endOfWeek) {
  constexpr double sameWeek = 24;  // hours; the end is computed from the time left, so it varies a little within one week
  const double end = engine::wholeEpochHours() + endOfWeek.left() / 3600;
  if (teamOfMissions() == teamId && std::abs(weekOfMissions() - end) < sameWeek) return;
  StoreTogether together;
  for (BagTypeNew bag : {BagTypeNew::bronze, BagTypeNew::silver, BagTypeNew::gold}) seenMissionText(bag).erase();
  teamOfMissions() = teamId;
  weekOfMissions() = end;
}
