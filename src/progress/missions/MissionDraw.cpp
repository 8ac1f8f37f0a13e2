#include "MissionDraw.h"

#include <algorithm>

#include "engine/Random.h"

namespace {

using Three = std::vector<DailyMission>;

// Draws missions by tier. Each draw may remove one from its tier; once too few are left there, it picks from the whole table.
class Urn {
 public:
  Urn(std::vector<DailyMission> table, int experience) : all_(std::move(table)), experience_(experience) {
    for (const DailyMission& mission : all_) tier(mission.tier).push_back(mission);
  }

  Three draw() {
    const auto [firstTier, secondTier] = tiers();
    std::vector<DailyMission>& first = tier(firstTier);
    const std::vector<DailyMission>& second = tier(secondTier);
    const bool sameTier = firstTier == secondTier;
    Three drawn;
    const bool exhausted = sameTier ? first.size() < 2 : first.empty() || second.empty();
    if (exhausted) return filledUp(drawn, 3);
    drawn.push_back(engine::pick(first, {}));
    if (sameTier) std::erase_if(first, [&](const DailyMission& mission) { return mission.type == drawn[0].type; });
    drawn.push_back(engine::pick(second, {}));
    return filledUp(drawn, experience_ < 5 ? 2 : 3);
  }

 private:
  std::vector<DailyMission>& tier(int number) { return tiers_[size_t(number - 1)]; }

  std::pair<int, int> tiers() const {
    if (experience_ < 5) return {1, 1};
    if (experience_ < 20) return {1, 2};
    if (experience_ < 25) return {2, 2};
    if (experience_ < 45) return {3, 2};
    if (experience_ < 60) return {3, 3};
    return {3, 2};
  }

  Three filledUp(Three drawn, int highestTier) const {
    while (drawn.size() < missionsADay) {
      const DailyMission mission = engine::pick(all_, {});
      if (mission.tier <= highestTier && !std::ranges::count(drawn, mission.type, &DailyMission::type)) drawn.push_back(mission);
    }
    return drawn;
  }

  std::vector<DailyMission> all_;
  std::array<std::vector<DailyMission>, 3> tiers_;
  int experience_;
};

// Whether one match would count for two of the missions, or the time left is too short for one.
bool unsuitable(const Three& drawn, int secondsLeft) {
  using enum DailyMissionEventType;
  const auto has = [&](DailyMissionEventType type) { return std::ranges::count(drawn, type, &DailyMission::type); };
  if (has(WinSeasonMatches) + has(WinRoomMatches) + has(WinSeasonInTeam) > 1) return true;
  if (has(PlayFriendlyMatches) && has(PlayTeammateMatches)) return true;
  return (has(CompleteBag) && secondsLeft < 480) || (has(SpinFreeWheel) && secondsLeft < 360);
}

int roundedDown(int number) {
  if (number > 1000) return number - number % 100;
  return number > 100 ? number - number % 10 : number;
}

}  // namespace

std::vector<DailyMission> MissionDraw::from(std::vector<DailyMission> table) const {
  constexpr int patience = 10;
  std::erase_if(table, [this](const DailyMission& mission) {
    const bool mayRepeat = mission.type >= DailyMissionEventType::ScoreGoals;
    return mission.withdrawn || (!mayRepeat && std::ranges::count(previousTypes, int(mission.type)));
  });
  Urn urn(std::move(table), totalMissionsCount);
  for (int tries = 1;; ++tries) {
    Three drawn = urn.draw();
    if (lastCupCompleted && std::ranges::count(drawn, DailyMissionEventType::WinOfflineMatches, &DailyMission::type)) continue;
    if (tries < patience && unsuitable(drawn, secondsLeft)) continue;
    for (DailyMission& mission : drawn) mission = scaled(mission);
    return drawn;
  }
}

DailyMission MissionDraw::scaled(DailyMission mission) const {
  constexpr const char* rooms[] = {"Star", "Fantastic", "Legend"};
  const int experience = std::clamp(totalMissionsCount, 0, fullExperience);
  const auto between = [&](int least, int most) { return least + experience * (most - least) / fullExperience; };
  if (mission.target == 0) mission.target = roundedDown(between(mission.minParam, mission.maxParam));
  mission.reward = between(mission.minReward, mission.maxReward) / 250 * 250;
  if (mission.type == DailyMissionEventType::WinRoomMatches) mission.paramText = rooms[between(0, 2)];
  mission.takeTarget();
  return mission;
}
