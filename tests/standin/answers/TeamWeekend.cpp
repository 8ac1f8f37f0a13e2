// The weekend's team matches: standings, the chest, extra matches. On weekdays the figures are those of the last weekend.
#include <algorithm>
#include <cmath>

#include "core/MatchSetup.h"
#include "standin/Matches.h"
#include "standin/Residents.h"
#include "standin/Teams.h"
#include "teams/service/Commands.h"

namespace standin {
namespace {

struct TeamWeekend : Subject {
  static constexpr double day = 86400, week = 7 * day;
  static constexpr int matchPrice = 2, freeMatches = 20, extraPrice = 15, extraMatches = 10, goldForAWin = 250, callPause = 7200;

  struct Tally {
    int wins = 0, losses = 0, played = 0;
    bool boughtMore = false;
    void keep(Archive& archive) {
      archive("wins", wins);
      archive("losses", losses);
      archive("played", played);
      archive("boughtMore", boughtMore);
    }
  };
  struct Standing {
    Club* club;
    int wins = 0, losses = 0;
  };
  struct Tier {
    int rankLimit;
    Money reward;
  };
  static constexpr Tier tiers[] = {
      {1, {.diamonds = 1200}}, {3, {.diamonds = 600}}, {10, {.diamonds = 240}}, {25, {.gold = 24000}}, {50, {.gold = 12000}}};

  Teams& teams = world.subject<Teams>();
  std::map<int, Tally> tallies;    // by player
  std::map<int, Money> owed;       // likewise
  std::map<int, double> nextCall;  // by club
  double saturday = latestSaturday();
  bool paidOut = !world.weekend();
  bool demonstration = false;

  explicit TeamWeekend(World& world) : Subject(world) {
    Matches& matches = world.subject<Matches>();
    matches.leagues[leagueId::team] = {.entry = {.diamonds = matchPrice}, .prize = {}};
    world.configuration.insert_or_assign("clanWarsChestPrice", goldForAWin);
    matches.ended.connect(alive, [this](const MatchResult& result) { count(result); });
    teams.clubDescribed.connect(alive, [this](Club& club, Player& viewer, World::Members& all) {
      followClock();
      if (club.roles.contains(viewer.id)) all.insert_or_assign("matchLeftCount", matchesLeft(viewer));
    });
    teams.ownTeamAsked.connect(alive, [this](Club&, Player& player, World::Members& all) { all.emplace("warschest", chestOf(player)); });

    forMembers(command::teamMatchesPage, &TeamWeekend::page);
    forMembers(command::teamMatchesList, &TeamWeekend::list);
    forMembers(command::teamMatchAction, &TeamWeekend::act);
    const auto ofTheChest = [](const Call& call) { return call.body.text("reqtype") == "chestreward"; };
    on(command::teamReward, ofTheChest, [this](const Call& call) { return collect(call.player); });
  }

  void forMembers(int command, Answer (TeamWeekend::*answer)(Club&, const Call&)) {
    on(command, [this, answer](const Call& call) {
      followClock();
      Club* club = teams.of(call.player);
      return club ? (this->*answer)(*club, call) : refusal("You have no team.");
    });
  }

  void seed() override {
    world.seed<Teams>();
    demonstration = true;
    followClock();
    letOthersPlay();
  }

  void keep(Archive& archive) override {
    archive("tallies", tallies);
    archive("owed", owed);
    archive("nextCall", nextCall);
    archive("saturday", saturday);
    archive("paidOut", paidOut);
    archive("demonstration", demonstration);
  }

  // ---- The weeks

  double latestSaturday() const { return world.now() - std::fmod(world.now() - 2 * day, week); }  // the epoch began on a Thursday

  void followClock() {
    if (world.now() >= saturday + 2 * day && !std::exchange(paidOut, true)) payOut();
    if (world.now() >= saturday && world.now() < saturday + week) return;
    const bool setBack = world.now() < saturday;  // by a test, which sets the clock after the world was made
    saturday = latestSaturday();
    paidOut = !world.weekend();
    if (setBack) return;
    tallies.clear();
    if (demonstration) letOthersPlay();
  }

  // Leaves out people. They have a password, but the demonstration's two accounts get theirs only after the seed.
  void letOthersPlay() {
    for (const auto& [id, player] : world.players)
      if (player.team.id && player.password.empty() && player.name != Residents::captain && player.name != Residents::newcomer) {
        const int played = world.roll(freeMatches + 1), wins = world.roll(played + 1);
        tallies[id] = {wins, played - wins, played};
      }
  }

  void count(const MatchResult& result) {
    followClock();
    if (result.plan.league != leagueId::team || !result.played) return;
    for (int seat : {0, 1}) {
      Tally& tally = tallies[result.plan.players[size_t(seat)]];
      ++tally.played;
      if (result.winner) ++(result.winner == seat ? tally.wins : tally.losses);
    }
  }

  void payOut() {
    for (int rank = 1; const Standing& team : standings()) {
      const auto tier = std::ranges::find_if(tiers, [&](const Tier& one) { return one.rankLimit >= rank; });
      const Money prize = tier == std::end(tiers) ? Money{} : tier->reward;
      const int members = int(team.club->roles.size());
      if (team.wins > 0)
        for (const auto& [id, role] : team.club->roles)
          owed[id] = {(team.wins * goldForAWin + prize.gold) / members, prize.diamonds / members};
      ++rank;
    }
  }

  Body chestOf(const Player& player) {
    const Money share = owed.contains(player.id) ? owed[player.id] : Money{};
    std::vector<Body> rewards;
    if (share.gold) rewards.push_back({{"collected", false}, {"reward", "gold"}, {"value", share.gold}});
    if (share.diamonds) rewards.push_back({{"collected", false}, {"reward", "diamond"}, {"value", share.diamonds}});
    return {{"rewards", rewards}};
  }

  Answer collect(Player& player) {
    const auto share = owed.extract(player.id);
    if (!share) return refusal("The chest is empty.");
    player.give(share.mapped());
    return ok();
  }

  // ---- Standings

  std::vector<Standing> standings() {
    std::vector<Standing> all;
    for (auto& [id, club] : teams.clubs) {
      Standing& team = all.emplace_back(Standing{&club});
      for (const auto& [member, role] : club.roles) {
        team.wins += tallies[member].wins;
        team.losses += tallies[member].losses;
      }
    }
    std::ranges::stable_sort(all, std::greater(), &Standing::wins);
    return all;
  }

  std::vector<Body> rows(const std::vector<Standing>& all, int first, int count) {
    std::vector<Body> some;
    for (int i = first; i < std::min(first + count, int(all.size())); ++i) {
      const auto& [club, wins, losses] = all[size_t(i)];
      some.push_back({{"teamId", club->id},
                      {"name", club->name},
                      {"rank", i + 1},
                      {"flagIndex", club->icon},
                      {"point", 3 * wins},
                      {"supporter", teams.fans(*club)},
                      {"win", wins},
                      {"lose", losses}});
    }
    return some;
  }

  static int placeOf(const std::vector<Standing>& all, int clubId) {
    return int(std::ranges::find(all, clubId, [](const Standing& team) { return team.club->id; }) - all.begin());
  }

  Answer list(Club& club, const Call& call) {
    const std::string kind = call.body.text("listtype");
    if (kind == "matchesreport") return report(club);
    const auto all = standings();
    const int perPage = kind == "all" ? std::clamp(call.body.number("perpage"), 1, 50) : 5, count = int(all.size());
    const int pages = (count + perPage - 1) / perPage;
    const int wanted = call.body.has("clanid") ? placeOf(all, call.body.number("clanid")) / perPage + 1 : call.body.number("paged");
    const int number = std::clamp(wanted, 1, pages);
    return ok({{"list", rows(all, (number - 1) * perPage, perPage)},
               {"pager", Body{{"count", count}, {"page", number}, {"pages", pages}, {"perpage", perPage}}}});
  }

  Answer report(const Club& club) {
    auto members = teams.members(club);
    std::ranges::stable_sort(members, std::greater(), [this](const Player* member) { return tallies[member->id].wins; });
    std::vector<Body> lines;
    for (const Player* member : members) {
      const Tally& tally = tallies[member->id];
      lines.push_back({{"userName", member->name},
                       {"userId", member->idText()},
                       {"winCount", tally.wins},
                       {"loseCount", tally.losses},
                       {"gainedPointCount", 3 * tally.wins},
                       {"gainedGoldCount", goldForAWin * tally.wins},
                       {"style", World::outfit(*member)}});
    }
    return ok({{"list", lines}});
  }

  // ---- The page and its actions

  int matchesLeft(const Player& player) {
    const Tally& tally = tallies[player.id];
    return std::max(0, freeMatches + (tally.boughtMore ? extraMatches : 0) - tally.played);
  }

  Answer page(Club& club, const Call& call) {
    const auto all = standings();
    const int place = placeOf(all, club.id);
    std::vector<Body> rewards;
    for (const auto& [rankLimit, reward] : tiers)
      rewards.push_back({{"rankLimit", rankLimit},
                         {"rewardType", reward.gold ? "gold" : "diamond"},
                         {"rewardValue", reward.gold + reward.diamonds},
                         {"index", rewards.size() + 1}});
    const Body season{
        {"timeLeft", world.secondsTo(saturday + 2 * day)}, {"name", "Weekend"}, {"number", int(saturday / week)}, {"rewards", rewards}};
    const Body user{{"timeLeftToCallTeam", world.secondsTo(nextCall[club.id])},
                    {"matchLeftCount", matchesLeft(call.player)},
                    {"moreMatch", int(tallies[call.player.id].boughtMore)}};
    const Body prices{
        {"diamondToPlayMatch", matchPrice}, {"diamondToIncreaseMatchCount", extraPrice}, {"increaseMatchCount", extraMatches}};
    return ok({{"season", season},
               {"team", Body{{"totalGoldCount", goldForAWin * all[size_t(place)].wins}, {"myRankDetail", rows(all, place, 1).front()}}},
               {"user", user},
               {"config", prices},
               {"topTeams", rows(all, 0, 5)},
               {"specialMatches", notableMatches(all)}});
  }

  std::vector<Body> notableMatches(const std::vector<Standing>& all) {
    std::vector<Body> matches;
    for (size_t i = 0; i + 1 < std::min<size_t>(all.size(), 12); i += 2) {
      const Player &first = *teams.members(*all[i].club).front(), &second = *teams.members(*all[i + 1].club).front();
      matches.push_back({{"ID1", first.idText()},
                         {"ID2", second.idText()},
                         {"username1", first.name},
                         {"username2", second.name},
                         {"score1", 3 + first.id % 6},
                         {"score2", second.id % 7},
                         {"player1TeamFlagIndex", all[i].club->icon},
                         {"player2TeamFlagIndex", all[i + 1].club->icon}});
    }
    return matches;
  }

  Answer act(Club& club, const Call& call) {
    if (call.body.text("action") == "calltoteam") {
      if (club.roles.at(call.player.id) == "member" || world.secondsTo(nextCall[club.id]) > 0) return refusal("Not now.");
      nextCall[club.id] = world.now() + callPause;
      return ok({{"lefttime", callPause}});
    }
    Tally& tally = tallies[call.player.id];
    if (tally.boughtMore || !call.player.pay({.diamonds = extraPrice})) return refusal("No more matches.");
    tally.boughtMore = true;
    return ok({{"matchLeftCount", matchesLeft(call.player)}});
  }
};

const Enrolled<TeamWeekend> weekendEnrolled("teamWeekend");

}  // namespace
}  // namespace standin
