// Daily missions. The game draws and counts them; the server keeps the period and pays each reward once.
#include <algorithm>

#include "Progress.h"

namespace standin {
namespace {

enum { missionState = 7203, assignMissions = 7204, collectMission = 7205 };

struct Missions : Subject {
  static constexpr int prize = 5, prizePerDay = 1;
  static constexpr double period = 86400, pause = 900;

  struct Mission {
    int id = 0, number = 0, reward = 0;
    std::string name{};
    bool collected = false;
    void keep(Archive& archive) {
      archive("id", id);
      archive("number", number);
      archive("reward", reward);
      archive("name", name);
      archive("collected", collected);
    }
  };
  struct Day {
    double next = 0;  // when the following period begins
    std::vector<Mission> missions{};
    bool finished = false;
    int total = 0, streak = 0;
    void keep(Archive& archive) {
      archive("next", next);
      archive("missions", missions);
      archive("finished", finished);
      archive("total", total);
      archive("streak", streak);
    }
  };
  std::map<int, Day> days;  // by player

  explicit Missions(World& world) : Subject(world) {
    on(missionState, [this](const Call& call) { return ok(state(dayOf(call.player))); });
    on(assignMissions, [this](const Call& call) { return assign(dayOf(call.player), call.body.array("missions")); });
    on(collectMission, [this](const Call& call) {
      return call.body.text("reward_type") == "diamond" ? payDiamonds(call.player) : payGold(call.player, call.body.number("id"));
    });
  }
  void seed() override { days[world.player("ada").id] = {.next = world.now() + period / 2, .total = 2, .streak = 2}; }
  void keep(Archive& archive) override { archive("days", days); }

  Day& dayOf(const Player& player) {
    Day& day = days[player.id];
    if (world.secondsTo(day.next) > 0) return day;
    // The streak goes on even if the player is a day late, because he may have come too early for new missions the day before.
    const bool goesOn = day.finished && World::calendarDay(world.now()) - World::calendarDay(day.next) <= 1;
    return day = {.next = world.now() + period, .total = day.total, .streak = goesOn ? day.streak : 0};
  }

  Body state(const Day& day) const {
    Body result{{"totalMissionsCount", day.total},
                {"consecutiveMissionsCount", day.streak},
                {"remainingTime", world.secondsTo(day.next) - int(pause)},
                {"missionDiamondReward", prize},
                {"missionDiamondRewardDaily", prizePerDay},
                {"diamondRewardCollected", day.finished}};
    std::vector<Body> list;
    for (const Mission& m : day.missions)
      list.push_back({{"id", m.id}, {"param1", m.number}, {"param2", m.name}, {"reward", m.reward}, {"rewardCollected", m.collected}});
    return list.empty() ? result : result.add("missions", list);
  }

  static Answer assign(Day& day, const std::vector<Json>& drawn) {
    if (!day.missions.empty() || drawn.size() != 3) return refusal("You have your missions.");
    for (const Json& m : drawn) day.missions.push_back({m.number("id"), m.number("param1"), m.number("reward"), m.text("param2")});
    return ok();
  }

  Answer payGold(Player& player, int id) {
    auto& missions = dayOf(player).missions;
    const auto mission = std::ranges::find(missions, id, &Mission::id);
    if (mission == missions.end() || std::exchange(mission->collected, true)) return refusal("There is nothing to collect.");
    player.give({.gold = mission->reward});
    return ok();
  }

  Answer payDiamonds(Player& player) {
    Day& day = dayOf(player);
    if (std::ranges::count(day.missions, true, &Mission::collected) < 3 || day.finished) return refusal("There is nothing to collect.");
    player.give({.diamonds = prize + prizePerDay * day.streak});
    day.finished = true;
    ++day.total;
    ++day.streak;
    world.subject<Events>().advance(player, "completeMissions");
    return ok(state(day));
  }
};

const Enrolled<Missions> enrolledMissions("missions");

}  // namespace
}  // namespace standin
