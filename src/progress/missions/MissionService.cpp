#include "MissionService.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Commands.h"
#include "MissionDraw.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "engine/Random.h"
#include "progress/prizes/OutOfStep.h"
#include "rooms/cups/Api.h"
#include "social/news/Api.h"

namespace {

std::vector<DailyMission> playersTable() { return missionTable(UserSettings::getInstance()->getSupporters()); }

// So small that the product of two fits an int.
int modest(int number) { return std::clamp(number, 0, 30'000); }

std::string getNotificationText(int diamonds) {
  return engine::pick<std::string>({tr("Daily Missions with %d DIAMOND prize are ready! Play now!", diamonds),
                                    tr("Daily Missions are ready! Complete all and get your diamonds."),
                                    tr("New daily missions have arrived! Today is a great day for daily missions, don't you think?")},
                                   {});
}

}  // namespace

MissionService& MissionService::get() {
  static auto* service = new MissionService;
  return *service;
}

bool MissionService::switchedOn() { return !delegate()->hideDailyMissions && !delegate()->offline; }

int MissionService::remainingTimeToFinish() const { return int(std::ceil(end_.at - engine::seconds())); }

bool MissionService::rewardWaits() const {
  if (diamondRewardCollected || remainingTimeForNextMissions() <= 0) return false;
  return std::ranges::any_of(today.missions, &DailyMission::holdsGold) || std::ranges::all_of(today.missions, &DailyMission::completed);
}

void MissionService::forget() { *this = {}; }

void MissionService::fetch(std::function<void(bool)> done, bool assignIfNone) {
  if (!switchedOn()) return done(false);
  assignIfNone_ |= assignIfNone;
  const auto fetched = [this, done](bool ok) {
    assignIfNone_ = false;
    done(ok);
  };
  if (!fetch_.join(account, fetched)) return;
  if (!stale && running()) return fetch_.end(true);
  ask(account, command::missions, {}, [this](const Reply& reply) { takeState(reply); }, {.anyStatus = true});
}

void MissionService::takeState(const Reply& reply) {
  if (!reply.ok || !reply.result.has("remainingTime")) return fetch_.end(running());
  stale = false;
  const Json& result = reply.result;
  today.missions.clear();
  takeTotals(result);
  missionDiamondRewardDaily = modest(result.number("missionDiamondRewardDaily"));
  end_ = engine::Deadline::in(std::clamp(result.number("remainingTime"), -86'400, 100 * 86'400));
  if (result.has("missions")) {
    const bool taken = takeMissions(result.array("missions"));
    if (remainingTimeToFinish() < 1 && !rewardWaits()) diamondRewardCollected = true;
    return fetch_.end(taken);
  }
  if (remainingTimeToFinish() < shortestPeriod) {
    diamondRewardCollected = true;
    return fetch_.end(true);
  }
  scheduleNotification(missionDiamondReward, missionDiamondReward);
  if (assignIfNone_)
    setTodaysMissions();
  else
    fetch_.end(true);
}

void MissionService::takeTotals(const Json& result) {
  totalMissionsCount = modest(result.number("totalMissionsCount"));
  consecutiveMissionsCount = modest(result.number("consecutiveMissionsCount"));
  missionDiamondReward = modest(result.number("missionDiamondReward"));
  diamondRewardCollected = result.flag("diamondRewardCollected");
}

bool MissionService::takeMissions(const std::vector<Json>& assigned) {
  if (assigned.size() < missionsADay) return false;
  const std::vector<DailyMission> table = playersTable();
  std::vector<DailyMission> missions;
  for (const Json& entry : std::span(assigned).first(missionsADay)) {
    const auto known = std::ranges::find(table, DailyMissionEventType(entry.number("id", -1)), &DailyMission::type);
    if (known == table.end()) return false;
    DailyMission& mission = missions.emplace_back(*known);
    mission.reward = std::max(0, entry.number("reward"));
    mission.target = std::max(1, entry.number("param1"));
    mission.paramText = entry.text("param2");
    mission.collected = entry.flag("rewardCollected");
    mission.takeTarget();
  }
  today.resume(std::move(missions));
  return true;
}

void MissionService::setTodaysMissions() {
  constexpr int lastCup = 5;
  totalMissionsCount = std::min(totalMissionsCount, MissionDraw::fullExperience);
  const MissionDraw draw{.totalMissionsCount = totalMissionsCount,
                         .previousTypes = MissionCounter::storedTypes(),
                         .secondsLeft = remainingTimeToFinish(),
                         .lastCupCompleted = ZebCupManager::getInstance()->isCupCompleted(lastCup)};
  today.begin(draw.from(playersTable()));

  std::vector<Body> report;
  for (const DailyMission& mission : today.missions)
    report.push_back({{"id", mission.type}, {"param1", mission.target}, {"param2", mission.paramText}, {"reward", mission.reward}});
  const auto answered = [this, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    if (reply.ok) {
      newMissionsSet = true;
      diamondRewardCollected = false;
    } else {
      today.missions.clear();
      if (!undecided(reply)) logInAnew(page);
    }
    fetch_.end(reply.ok);
  };
  ask(account, command::assignMissions, {{"missions", report}}, answered, {.once = true});
}

// This function and the next mark a reward as collected before the server answers, so that nobody can claim it twice meanwhile.
void MissionService::collectGold(DailyMissionEventType type) {
  for (DailyMission& mission : today.missions)
    if (mission.type == type) mission.collected = true;
  collectReward("gold", int(type), {});
}

void MissionService::collectDiamonds() {
  diamondRewardCollected = true;
  collectReward("diamond", -1, [this](const Reply& reply) {
    if (reply.result.isObject()) takeTotals(reply.result);
    scheduleNotification(diamondReward(), missionDiamondReward);
  });
}

void MissionService::collectReward(const char* rewardType, int id, Done collected) {
  const auto answered = [this, collected, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    if (outOfStep(reply, tr("Daily Missions"), page)) {
      ++failedClaims;
      stale = true;
      return;
    }
    engine::fire(collected, reply);
    GameManager::fetchProfileData();
  };
  ask(account, command::collectMissionReward, {{"reward_type", rewardType}, {"id", id}}, answered, {.spends = true});
}

void MissionService::scheduleNotification(int diamondsFirst, int diamondsSecond) const {
  if (delegate()->hideDailyMissionNotification) return;
  auto* notifications = NotificationManager::getInstance();
  const int minutes = remainingTimeForNextMissions() / 60;
  notifications->unscheduleNotification("NewDailyMission");
  notifications->scheduleNotification("NewDailyMission", getNotificationText(diamondsFirst), minutes + engine::roll(60), true);
  notifications->scheduleNotification("NewDailyMission", getNotificationText(diamondsSecond), minutes + engine::roll(60) + 24 * 60, true);
}
