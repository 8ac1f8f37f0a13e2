#include "Matches.h"

#include <algorithm>
#include <tuple>

#include "MatchCommands.h"
#include "match/Wire.h"

namespace standin {
namespace {

const Enrolled<Matches> matchesEnrolled("matches");

enum SpecialLeague { arenaLeague = 6, fireballLeague = 7, bombLeague = 20 };
constexpr int fansForAWin = 12, fansForADraw = 2, fansForALoss = 6;
constexpr int pointsForAWin = 3;
constexpr size_t rememberedResults = 5;

}  // namespace

Matches::Matches(World& world) : Subject(world) {
  answerHandshake();
  answerPlay();
  answerRematch();
}

void Matches::seed() {
  bonusOneIn = 5;
  goldPerGoal = 5;
}

// ---- Making and finding

Match& Matches::make(MatchPlan plan) {
  plan.rules.seed = uint32_t(1 + world.roll(1'000'000));
  if (rules) plan.rules = *rules;
  return *matches_.emplace_back(std::make_unique<Match>(world, "match-" + std::to_string(++made_), std::move(plan)));
}

Body Matches::whereIs(const Match& match) const {
  const std::string& address = onLobbyHost ? world.lobbyAddress : world.matchAddress;
  return {{"iid", match.iid}, {"server", Body{{"ip", address}, {"port", std::to_string(World::port)}}}};
}

match::Rules Matches::rulesOf(int league, int seconds) {
  match::Rules rules;
  rules.length = seconds;
  rules.continuousPowershot = league == fireballLeague;
  rules.bomb = league == bombLeague;
  if (league == arenaLeague) rules.powers = 0;
  return rules;
}

std::vector<Match*> Matches::running() const {
  std::vector<Match*> found;
  for (const auto& match : matches_)
    if (match->stage() == Match::Stage::Playing) found.push_back(match.get());
  return found;
}

Match* Matches::find(const std::string& iid) const {
  for (const auto& match : matches_)
    if (match->iid == iid) return match.get();
  return nullptr;
}

Match* Matches::of(const Player& player) const {
  for (const auto& match : matches_)
    if (match->stage() != Match::Stage::Over && std::ranges::count(match->plan.players, player.id)) return match.get();
  return nullptr;
}

Match* Matches::joinedBy(const Peer& peer) const {
  for (const auto& match : matches_)
    if (match->holds(peer)) return match.get();
  return nullptr;
}

void Matches::step() {
  for (size_t i = 0; i < matches_.size(); ++i) matches_[i]->step();  // by index, because a match that ends may add another
  std::erase_if(matches_, [](const auto& match) { return match->forgotten(); });
}

// ---- Answers

void Matches::inMatch(int command, std::function<void(Match&, const Call&)> listener) {
  hear(command, [this, listener](const Call& call) {
    if (Match* match = joinedBy(*call.peer)) listener(*match, call);
  });
}

void Matches::answerHandshake() {
  on(say::joinMatch, with("id"), [this](const Call& call) {
    Match* wanted = find(call.body.text("iid"));
    if (Match* before = joinedBy(*call.peer); before && before != wanted) before->leave(*call.peer);
    return wanted && wanted->join(call.peer) ? ok() : refusal("The match is over.");
  });
  on(say::users, [this](const Call& call) {
    const Match* match = joinedBy(*call.peer);
    return match ? plain(match->users(*call.peer)) : refusal("You are in no match.");
  });
  inMatch(say::pickPowers, [](Match& match, const Call& call) {
    std::vector<std::string> powers;
    for (const Json& name : call.body.array("items")) powers.push_back(name.text(""));
    match.pick(*call.peer, std::move(powers));
  });
  inMatch(say::ready, [](Match& match, const Call& call) { match.ready(*call.peer); });
  on(say::leaveMatch, [this](const Call& call) {
    Match* match = joinedBy(*call.peer);
    if (!match) return ok();
    if (match->seatOf(*call.peer) && match->stage() != Match::Stage::Over) punishLeaver(call.player, match->plan);
    match->leave(*call.peer);
    return ok();
  });
}

void Matches::answerPlay() {
  inMatch(match::datagram::inputs, [](Match& match, const Call& call) { match.inputs(*call.peer, call.bytes); });
  inMatch(say::emote, [](Match& match, const Call& call) { match.emote(*call.peer, call.bytes); });
  inMatch(say::chat, [](Match& match, const Call& call) { match.chat(*call.peer, call.body); });

  // Matches on the device report their powers, too. A power that can't be used is sent back. Some rooms hand out powers that
  // nobody has picked: those aren't taken from the player's stock.
  on(say::usePower, [this](const Call& call) {
    const std::string name = call.body.text("item");
    const Money price{.diamonds = call.body.number("diamondPrice")};
    Match* match = joinedBy(*call.peer);
    const bool online = match && match->stage() != Match::Stage::Over;
    const bool fromStock = price.diamonds == 0 && (!online || match->hasPicked(*call.peer, name));
    const bool used = call.player.canPay(price) && (!online || match->usePower(*call.peer, name, call.body.id("t")));
    if (!used || !call.player.pay(price)) return plain({{"item", name}, {"price", price.diamonds}});
    if (auto stock = call.player.powers.find(name); fromStock && stock != call.player.powers.end())
      stock->second = std::max(0, stock->second - 1);
    return Answer{};
  });
}

void Matches::answerRematch() {
  // `heard` gets the match that is over, and the seat of the other player.
  auto afterwards = [this](std::function<void(Match&, int other)> heard) {
    return [this, heard](const Call& call) {
      Match* match = joinedBy(*call.peer);
      const auto seat = match ? match->seatOf(*call.peer) : std::nullopt;
      if (seat && match->stage() == Match::Stage::Over) heard(*match, 1 - *seat);
    };
  };
  const Meaning withoutCode = [](const Call& call) { return call.body.keys().empty(); };
  hear(say::askRematch, withoutCode, afterwards([this](Match& match, int other) {
         const Player& asked = match.player(other);
         if (!match.present(other) || of(asked) || !asked.canPay(entryOf(asked, match.plan)))
           return match.tell(1 - other, say::rematchDeclined, raw());
         if (asked.resident || match.asksForRematch == other) return rematch(match);
         match.asksForRematch = 1 - other;
         match.tell(other, say::rematchAsked, raw());
       }));
  hear(say::acceptRematch, afterwards([this](Match& match, int other) {
         if (match.asksForRematch == other) rematch(match);
       }));
  hear(say::declineRematch, afterwards([](Match& match, int other) {
         if (match.asksForRematch != other) return;
         match.asksForRematch.reset();
         match.tell(other, say::rematchDeclined, raw());
       }));
  hear(say::withdrawRematch, afterwards([](Match& match, int other) {
         if (match.asksForRematch != 1 - other) return;
         match.asksForRematch.reset();
         match.tell(other, say::withdrawRematch, raw());
       }));
}

void Matches::rematch(Match& before) {
  before.asksForRematch.reset();
  MatchPlan plan = before.plan;
  plan.ended = {};
  plan.bonus = 1;
  const Answer agreed = plain({{"iid", make(std::move(plan)).iid}});
  for (int seat : {0, 1}) before.tell(seat, say::rematchAgreed, agreed);
}

// ---- Money and results

// A combined ticket makes ranked matches free, but not bets.
Money Matches::entryOf(const Player& player, const MatchPlan& plan) const {
  return player.resident || (plan.ranked && world.secondsLeft(player, "combined_ticket") > 0) ? Money{} : plan.entry;
}

// A player who has spent the money meanwhile pays what he has left.
Money Matches::takeEntry(Player& player, const MatchPlan& plan) {
  const Money entry = entryOf(player, plan), owned = player.money();
  const Money paid{std::min(entry.gold, owned.gold), std::min(entry.diamonds, owned.diamonds)};
  std::ignore = player.pay(paid);
  return paid;
}

void Matches::settle(const MatchResult& result) {
  for (int seat : {0, 1}) credit(result, seat);
  ended.emit(result);
}

// Takes points and fans from a player who leaves, because the game tells him so. If he leaves in play, the defeat costs him fans once more.
void Matches::punishLeaver(Player& player, const MatchPlan& plan) {
  if (!plan.ranked) return;
  player.points = std::max(0, player.points - pointsForAWin);
  player.supporters = std::max(0, player.supporters - fansForALoss);
}

void Matches::callOffAll() {
  for (const auto& match : matches_)
    if (match->stage() != Match::Stage::Over) match->callOff();
}

void Matches::credit(const MatchResult& result, int seat) {
  const MatchPlan& plan = result.plan;
  Player& player = world.players.at(plan.players[seat]);
  const bool won = result.winner == seat, drawn = !result.winner;
  auto boost = [&](const char* booster) { return plan.ranked && world.secondsLeft(player, booster) > 0 ? 2 : 1; };
  const Money prize{plan.prize.gold * plan.bonus * boost("x2_gold"), plan.prize.diamonds * plan.bonus};
  player.give({.gold = result.goalGold(seat)});
  if (result.last && drawn && plan.entry != Money{}) player.give({prize.gold / 2, prize.diamonds / 2});  // as the result shows it
  if (result.last && won) player.give(result.counts ? prize : result.entries[seat]);
  if (!plan.ranked || (won && !result.counts)) return;

  ++(won ? player.wins : drawn ? player.draws : player.losses);
  player.points += (won ? pointsForAWin : drawn ? 1 : 0) * boost("x2_point");
  player.average += result.scores[seat] - result.scores[1 - seat];
  const int fans = won || drawn ? (won ? fansForAWin : fansForADraw) * boost("x2_supporter") : -fansForALoss;
  player.supporters = std::max(0, player.supporters + fans);
  player.lastMatches += won ? '2' : drawn ? '1' : '0';
  if (player.lastMatches.size() > rememberedResults) player.lastMatches.erase(0, 1);
}

}  // namespace standin
