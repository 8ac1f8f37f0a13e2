// The search for an opponent: a second player, a resident when none comes, or a robot on the player's device.
#include <algorithm>

#include "core/MatchSetup.h"
#include "standin/MatchCommands.h"
#include "standin/Matches.h"
#include "standin/Residents.h"

namespace standin {
namespace {

struct Search : Subject {
  struct Seeker {
    std::weak_ptr<Peer> peer;
    int player, league;
    bool robot;
    double until;
  };
  Matches& matches = world.subject<Matches>();
  std::vector<Seeker> seekers;

  explicit Search(World& world) : Subject(world) {
    hear(say::search, [this](const Call& call) { seek(call); });
    on(say::result, [this](const Call& call) { return takeReport(call.player, call.body); });
  }

  void seek(const Call& call) {
    std::erase_if(seekers, [&](const Seeker& seeker) { return seeker.player == call.player.id; });
    if (!call.body.flag("active")) return;
    const bool robot = call.body.flag("offlineMode");
    const double patience = robot ? std::min(matches.searchPatience, 1.) : matches.searchPatience;
    seekers.push_back({call.peer, call.player.id, call.body.number("leagueID"), robot, world.now() + patience});
    const int fans = call.player.supporters, spread = call.body.flag("fullSearch") ? 100'000 : 50 + fans / 4;
    call.peer->push(say::searchRange, plain({{"min", std::max(0, fans - spread)}, {"max", fans + spread}}));
  }

  void step() override {
    std::erase_if(seekers, [](const Seeker& seeker) { return seeker.peer.expired(); });
    auto there = [](const Seeker& seeker) { return seeker.peer.lock()->connected; };
    for (auto first = seekers.begin(); first != seekers.end(); ++first) {
      if (!there(*first)) continue;
      const auto second = std::find_if(first + 1, seekers.end(), [&](const Seeker& other) {
        return !first->robot && !other.robot && other.league == first->league && there(other) && !playForOneTeam(*first, other);
      });
      if (second == seekers.end() && world.now() < first->until) continue;
      const Seeker seeker = *first;
      Player& player = world.players.at(seeker.player);
      Player& opponent = second != seekers.end() ? world.players.at(second->player) : world.subject<Residents>().opponentFor(player);
      std::erase_if(seekers, [&](const Seeker& one) { return one.player == player.id || one.player == opponent.id; });
      return seeker.robot ? lendRobot(player, opponent, seeker.league) : pair(player, opponent, seeker.league);
    }
  }

  bool playForOneTeam(const Seeker& a, const Seeker& b) {
    return a.league == leagueId::team && world.players.at(a.player).team.id == world.players.at(b.player).team.id;
  }

  int bonusOf(const League& league) {
    const bool possible = league.ranked && league.prize != Money{} && matches.bonusOneIn > 0;
    return possible && world.roll(matches.bonusOneIn) == 0 ? 2 + world.roll(2) : 1;
  }

  MatchPlan planOf(int left, int right, int id) {
    const League league = matches.league(id);
    return {.players = {left, right},
            .rules = Matches::rulesOf(id, league.seconds),
            .league = id,
            .ranked = league.ranked,
            .entry = league.entry,
            .prize = league.prize,
            .bonus = bonusOf(league),
            .goldPerGoal = league.ranked ? matches.goldPerGoal : 0,
            .ball = 1 + world.roll(4)};
  }

  void pair(const Player& left, const Player& right, int league) {
    const Answer found = plain(matches.whereIs(matches.make(planOf(left.id, right.id, league))));
    for (const Player* player : {&left, &right}) world.push(*player, say::matchFound, found);
  }

  void lendRobot(Player& player, const Player& robot, int league) {
    const MatchPlan plan = planOf(player.id, robot.id, league);
    matches.takeEntry(player, plan);
    const std::vector<Body> users{{{"id", player.idText()}, {"no", 1}, {"me", true}, {"bonusmatchfactor", plan.bonus}},
                                  {{"id", robot.idText()}, {"no", 2}, {"me", false}}};
    world.push(player, say::robotFound, plain({{"users", users}}));
  }

  Answer takeReport(Player& player, const Json& report) {
    auto goals = [&](const char* key) { return std::clamp(report.number(key), 0, 99); };
    const int left = report.number("userid1"), right = report.number("userid2"), won = report.number("won");
    MatchResult result{.plan = planOf(left, right, report.number("leagueid")), .scores = {goals("score1"), goals("score2")}};
    result.plan.bonus = std::clamp(report.number("bonusmatchfactor"), 1, 5);
    if (won == 1 || won == 2) result.winner = match::playerOf(won);
    const Player* robot = world.find(left == player.id ? right : right == player.id ? left : 0);
    if (robot && robot->resident) {
      matches.settle(result);
      if (report.text("type") == "PlayerDisconnect") Matches::punishLeaver(player, result.plan);
    }
    return plain(resultMessage(result, "TimeUp"));
  }
};

const Enrolled<Search> enrolled("search");

}  // namespace
}  // namespace standin
