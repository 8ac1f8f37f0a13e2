// The three bags that a team fills from Monday to Friday by playing, and that each member collects once.
#include <algorithm>
#include <cmath>

#include "core/MatchSetup.h"
#include "standin/Matches.h"
#include "standin/Residents.h"
#include "standin/Walls.h"
#include "teams/service/Commands.h"

namespace standin {
namespace {

struct TeamBags : Subject {
  static constexpr double day = 86400, week = 7 * day;
  static constexpr int goldBag = 3, fewestMembers = 10;

  struct Mission {
    int id, steps, stepsOfAMember;
    int (*stepsOf)(const MatchResult&, int seat);
    const char* reward;
    int value;
  };
  static constexpr Mission missions[] = {
      {13, 12, 4, [](const MatchResult&, int) { return 1; }, "gold", 1500},
      {19, 20, 5, [](const MatchResult& result, int seat) { return int(result.winner == seat); }, "diamond", 15},
      {5, 60, 15,
       [](const MatchResult& result, int seat) { return result.plan.league == leagueId::randomItem ? result.scores[size_t(seat)] : 0; },
       "x2_gold", 1}};

  struct Progress {
    int bag = 1;
    std::map<int, int> steps;                // of that bag, by player
    std::map<int, std::set<int>> collected;  // the bags, by player

    const Mission& mission() const { return missions[bag - 1]; }
    int total() const {
      int sum = 0;
      for (const auto& [player, count] : steps) sum += count;
      return sum;
    }
    int fullBags() const { return total() >= mission().steps ? bag : bag - 1; }
    void keep(Archive& archive) {
      archive("bag", bag);
      archive("steps", steps);
      archive("collected", collected);
    }
  };

  Teams& teams = world.subject<Teams>();
  std::map<int, Progress> byClub;
  double monday = latestMonday();

  explicit TeamBags(World& world) : Subject(world) {
    world.subject<Matches>().ended.connect(alive, [this](const MatchResult& result) {
      for (int seat : {0, 1}) count(result, seat);
    });
    teams.ownTeamAsked.connect(
        alive, [this](Club& club, Player& player, World::Members& all) { all.emplace("multibag", describe(club, player)); });
    teams.memberDescribed.connect(alive, [this](Club& club, Player& member, World::Members& all) {
      all.emplace("multibagstep", of(club).steps[member.id]);
      all.emplace("multibaglimit", of(club).mission().stepsOfAMember);
    });
    on(command::teamReward, [this](const Call& call) { return collect(call.player, call.body.number("bag")); });
  }

  // The bronze bag waits to be collected, and three wins fill the silver one.
  void seed() override {
    world.seed<Teams>();
    const Player& captain = world.player(Residents::captain);
    Club* club = teams.of(captain);
    if (!club) return;
    Progress& progress = of(*club);
    progress.bag = 2;
    for (const Player* member : teams.members(*club))
      if (member != &captain) progress.steps[member->id] = std::min(2, progress.mission().steps - 3 - progress.total());
  }

  void keep(Archive& archive) override {
    archive("byClub", byClub);
    archive("monday", monday);
  }

  double latestMonday() const { return world.now() - std::fmod(world.now() - 4 * day, week); }  // the epoch began on a Thursday

  Progress& of(const Club& club) {
    if (world.now() >= monday + week) byClub.clear();
    monday = latestMonday();
    return byClub[club.id];
  }

  void count(const MatchResult& result, int seat) {
    const Player* player = world.find(result.plan.players[size_t(seat)]);
    const Club* club = player ? teams.of(*player) : nullptr;
    if (!club || int(club->roles.size()) < fewestMembers || !result.played || !result.plan.ranked || world.weekend()) return;
    Progress& progress = of(*club);
    const Mission& mission = progress.mission();
    int& own = progress.steps[player->id];
    const bool wasFull = progress.total() >= mission.steps;
    own += std::min({mission.stepsOf(result, seat), mission.stepsOfAMember - own, mission.steps - progress.total()});
    if (progress.total() < mission.steps) return;
    if (!wasFull) world.subject<Walls>().post(*club, MessageKind::newBagResult, BagResultInfoStruct::key, {{"bagTypeNew", progress.bag}});
    if (progress.bag == goldBag) return;
    ++progress.bag;
    progress.steps.clear();
  }

  Body describe(const Club& club, const Player& player) {
    Progress& progress = of(club);
    std::vector<Body> rewards;
    for (int bag = 1; bag <= progress.fullBags(); ++bag)
      rewards.push_back({{"bagtype", bag},
                         {"isCollected", progress.collected[player.id].contains(bag)},
                         {"reward", missions[bag - 1].reward},
                         {"value", missions[bag - 1].value}});
    return {{"timeLeftNextWeek", world.secondsTo(monday + week)},
            {"timeLeftDeadline", world.secondsTo(world.weekend() ? monday + week : monday + 5 * day)},
            {"bagstep", progress.total()},
            {"bagmax", progress.mission().steps},
            {"userstep", progress.steps[player.id]},
            {"usermax", progress.mission().stepsOfAMember},
            {"bagtype", progress.bag},
            {"missionId", progress.mission().id},
            {"rewards", rewards}};
  }

  Answer collect(Player& player, int bag) {
    const Club* club = teams.of(player);
    if (!club || bag < 1 || bag > of(*club).fullBags() || !of(*club).collected[player.id].insert(bag).second)
      return refusal("There is nothing to collect.");
    const std::string reward = missions[bag - 1].reward;
    const int value = missions[bag - 1].value;
    if (reward == "gold")
      player.give({.gold = value});
    else if (reward == "diamond")
      player.give({.diamonds = value});
    else
      player.timed[reward] = world.now() + world.secondsLeft(player, reward) + value * day;
    return ok();
  }
};

const Enrolled<TeamBags> bagsEnrolled("teamBags");

}  // namespace
}  // namespace standin
