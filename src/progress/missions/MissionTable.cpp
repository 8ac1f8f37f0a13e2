#include "MissionTable.h"

#include <algorithm>

#include "core/LocalizationManager.h"
#include "engine/Random.h"

namespace {

using enum DailyMissionEventType;
using Names = std::vector<std::string>;

const Names season{"Season"};
const Names specialRooms{"Random Item", "Fire Ball", "Bomb"};
const Names powers{"Invisibility", "Power Shot", "Move Reverse", "Freeze", "Large Goal", "Giant Player"};
const Names itemCategories{"Head", "Hat", "Shoe", "Tail", "Glasses"};
const Names goalAreas{"50", "75", "125", "150"};

struct Span {
  int least;
  int most;
};

struct Template {
  DailyMissionEventType type;
  int tier;
  Span param;
  Span gold;
  const char* text;
  const Names* names = nullptr;
  const char* turkish = nullptr;  // has name and number the other way round
};

// clang-format off
const Template templates[] = {
    {WinSeasonWithoutConceding, 3, {1, 3}, {25000, 250000}, "Win %s matches in %s without allowing any goals", &season, "%s odalarında %s maç gol yemeden bitir"},
    {WinSeasonByGoalDifference, 1, {2, 10}, {10000, 50000}, "Win 1 match in %s with %s score difference", &season},
    {WinSeasonMatches, 2, {2, 20}, {10000, 30000}, "Win %s matches in %s", &season, "%s odalarında %s maç kazan"},
    {WinOfflineMatches, 1, {2, 20}, {5000, 25000}, "Win %s matches in Offline mode"},
    {CompleteBag, 3, {1, 1}, {50000, 50000}, "Complete the bag and get the reward"},
    {AddFriends, 1, {5, 25}, {5000, 25000}, "Add %s players as friend"},
    {BuyItemAbovePrice, 2, {10000, 750000}, {5000, 250000}, "Purchase a %s above %s gold", &itemCategories, "%s altın üzeri bir %s satın al"},
    {GetSeasonPoints, 2, {12, 50}, {10000, 50000}, "Get %s points in Season"},
    {GetFans, 3, {}, {10000, 50000}, "Get %s fans"},
    {PlayFriendlyMatches, 1, {3, 20}, {5000, 50000}, "Play %s friendly matches"},
    {WinSeasonWithoutPowers, 2, {2, 10}, {10000, 50000}, "Win %s matches in season without super powers"},
    {SpinSpecialWheel, 3, {1, 1}, {100000, 100000}, "Spin the Special Wheel"},
    {WinSpecialRoomMatches, 1, {2, 10}, {5000, 20000}, "Win %s matches in %s room", &specialRooms, "%s odasında %s maç kazan"},
    {WinOfflineCup, 3, {1, 5}, {50000, 250000}, "Win TARGET 3 cup %s times"},
    {WinMenuBallGold, 2, {10, 50}, {5000, 25000}, "Win %s gold from the ball in the menu"},
    {TieSeasonMatches, 3, {1, 8}, {10000, 75000}, "Tie %s matches in %s", &season, "%s odalarında %s maç berabere kal"},
    {ScoreWithPower, 1, {2, 6}, {2000, 6000}, "Score %s goals using %s power", &powers, "%s özel gücünü kullanarak %s gol at"},
    {WinRoomMatches, 1, {2, 10}, {5000, 50000}, "Win %s matches in %s room", nullptr, "%s odasında %s maç kazan"},
    {ScoreGoals, 1, {10, 100}, {5000, 50000}, "Score %s goals"},
    {FaintOpponents, 2, {1, 5}, {10000, 50000}, "Faint your opponents %s times"},
    {ShareScreenshot, 1, {1, 1}, {1000, 1000}, "Share a match result's screenshot on Facebook or Twitter"},
    {SendSmileys, 1, {2, 10}, {1000, 6000}, "Send smileys to %s different opponent"},
    {BuyDiscountItem, 2, {1, 1}, {50000, 50000}, "Purchase an item from the discount section of the store"},
    {SpinFreeWheel, 1, {1, 1}, {1000, 1000}, "Spin the Free Wheel 1 time"},
    {PlayTimedFriendlyMatch, 1, {60, 120}, {2500, 2500}, "Play a %s sec friendly match with %%%s goal area", &goalAreas, "Arkadaşınla %%%s kale boyutunda %s saniyelik maç yap"},
    {PlayFriendlyMatchesInMode, 1, {2, 5}, {5000, 15000}, "Play %s matches with your friend in %s mode", &specialRooms, "Arkadaşınla %s modunda %s kez maç yap"},
    {WinSeasonInTeam, 2, {2, 20}, {12000, 36000}, "Win %s season matches while in a team"},
    {PlayTeammateMatches, 2, {2, 5}, {5200, 16000}, "Play %s matches with your teammates"},
};
// clang-format on

bool isAmong(DailyMissionEventType type, std::initializer_list<DailyMissionEventType> types) { return std::ranges::count(types, type); }

DailyMission missionFrom(const Template& from) {
  const auto& language = *LocalizationManager::getInstance();
  const bool turkishText = language.turkish && from.turkish;
  const bool nameFirst =
      isAmong(from.type, {WinSeasonByGoalDifference, BuyItemAbovePrice}) || (from.type == PlayTimedFriendlyMatch && language.german);
  return {.text = turkishText ? from.turkish : tr(from.text),
          .type = from.type,
          .minParam = from.param.least,
          .maxParam = from.param.most,
          .paramText = from.names ? engine::pick(*from.names, {}) : "",
          .textParamFirst = nameFirst != turkishText,
          .singleEvent = isAmong(from.type, {WinSeasonByGoalDifference, BuyItemAbovePrice, PlayTimedFriendlyMatch}),
          .tier = from.tier,
          .minReward = from.gold.least,
          .maxReward = from.gold.most,
          .withdrawn = isAmong(from.type, {BuyItemAbovePrice, WinOfflineCup, WinMenuBallGold, ShareScreenshot, BuyDiscountItem})};
}

}  // namespace

void DailyMission::takeTarget() {
  const std::string name = tr(paramText);
  const std::string number = intFormat(target);
  if (minParam == maxParam) {
    if (!name.empty()) text = sformat(text, name);
    return;
  }
  if (!singleEvent) goal = target;
  if (name.empty())
    text = sformat(text, number);
  else
    text = textParamFirst ? sformat(text, name, number) : sformat(text, number, name);
}

std::vector<DailyMission> missionTable(int supporters) {
  std::vector<DailyMission> table;
  for (const Template& from : templates) {
    DailyMission& mission = table.emplace_back(missionFrom(from));
    if (mission.type == GetFans) {
      mission.minParam = std::clamp(int(float(supporters) * .1f), 10, 800);
      mission.maxParam = std::clamp(int(float(supporters) * .3f), 500, 2500);
    }
    if (mission.type == PlayTimedFriendlyMatch) mission.target = (60 + engine::roll(61)) / 15 * 15;
  }
  return table;
}
