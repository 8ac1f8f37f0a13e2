// Private matches: one player asks a friend, or the whole team, and whoever says yes meets him in a match with his settings.
#include "standin/Matches.h"
#include "standin/Walls.h"

namespace standin {
namespace {

enum { request = 5800, withdraw = 5801, agreed = 5804, requested = 5805, decline = 5806, rejected = 5807, accept = 5808, withdrawn = 5809 };

struct MatchRequests : Subject {
  struct Wish {
    int number;
    int friendId;  // 0: anybody of the team
    Json settings;
    double bothSeen;  // when both were last online
  };
  std::map<int, Wish> wishes;  // by who asks
  int made = 0;

  explicit MatchRequests(World& world) : Subject(world) {
    on(request, [this](const Call& call) { return ask(call.player, call.body); });
    on(accept, [this](const Call& call) { return sayYes(call.player, call.body.number("userid")); });
    hear(decline, [this](const Call& call) { sayNo(call.player, call.body.number("userid")); });
    hear(withdraw, [this](const Call& call) { takeBack(call.player); });
    // Asks a player again after a login, because the question went to the session before. It waits until he is home: before that his
    // game would decline by itself.
    world.loggedIn.connect(alive, [this](Player& player, World::Members&) {
      constexpr double wayHome = 3;  // seconds
      for (const auto& [askerId, wish] : wishes)
        if (wish.friendId == player.id) this->world.after(wayHome, [this, id = askerId] { question(id); });
    });
  }

  // Ends a request if one of the two has been away for longer than a broken line takes to resume.
  void step() override {
    constexpr double longestAbsence = 10;
    auto isAway = [this](int id) { return id && world.presence(*world.find(id)) == Presence::Away; };
    std::vector<int> over;
    for (auto& [askerId, wish] : wishes) {
      if (!isAway(askerId) && !isAway(wish.friendId)) wish.bothSeen = world.now();
      if (world.now() - wish.bothSeen > longestAbsence) over.push_back(askerId);
    }
    for (int askerId : over) {
      const Player& asker = *world.find(askerId);
      takeBack(asker);
      world.push(asker, rejected, plain(emptyObject()));
    }
  }

  Answer ask(Player& asker, const Json& settings) {
    const int friendId = settings.number("fid");
    const int bet = settings.number("goldValue");
    Player* other = friendId ? world.find(friendId) : residentTeammate(asker);
    if (friendId && !other) return refusal("Game is not available.");
    if (!asker.canPay({.gold = bet})) return refusal("You don't have enough gold.");
    takeBack(asker);
    wishes.emplace(asker.id, Wish{++made, friendId, settings, world.now()});
    if (friendId) question(asker.id);
    if (other && other->resident) answerSoon(*other, asker.id, friendId ? 3 : 10);
    return ok();
  }

  void question(int askerId) {
    if (!wishes.contains(askerId)) return;
    const Player& asker = *world.find(askerId);
    const Wish& wish = wishes.at(askerId);
    const int bet = wish.settings.number("goldValue");
    world.push(*world.find(wish.friendId), requested, plain({{"userid", asker.idText()}, {"username", asker.name}, {"goldValue", bet}}));
  }

  // Null while a person of the team is online, because the resident would answer before him.
  Player* residentTeammate(const Player& asker) {
    for (const auto& [id, mate] : world.players)
      if (id != asker.id && !mate.resident && mate.team.id == asker.team.id && world.presence(mate) == Presence::Online) return nullptr;
    for (Player* resident : world.residents())
      if (asker.team.id && resident->team.id == asker.team.id && world.presence(*resident) == Presence::Online) return resident;
    return nullptr;
  }

  // A resident who is away doesn't answer.
  void answerSoon(Player& resident, int askerId, double seconds) {
    world.after(seconds, [this, &resident, askerId, number = made] {
      if (!wishes.contains(askerId) || wishes.at(askerId).number != number) return;
      const Presence presence = world.presence(resident);
      if (presence == Presence::Online) sayYes(resident, askerId);
      if (presence != Presence::Away) sayNo(resident, askerId);  // does nothing if the yes has gone through
    });
  }

  Answer sayYes(Player& guest, int askerId) {
    const auto wish = wishes.find(askerId);
    if (wish == wishes.end() || askerId == guest.id) return refusal("Game is not available.");
    if (wish->second.friendId && wish->second.friendId != guest.id) return refusal("Game is not available.");
    const Json settings = wish->second.settings;
    const int bet = settings.number("goldValue");
    if (!guest.resident && !guest.canPay({.gold = bet})) return refusal("You don't have enough gold.");
    wishes.erase(wish);

    Matches& matches = world.subject<Matches>();
    MatchPlan plan = planOf(settings, {askerId, guest.id});
    if (!settings.number("fid")) plan.ended = [this](const MatchResult& result) { world.subject<Walls>().tellOfMatch(result); };
    const Match& match = matches.make(std::move(plan));
    const Answer start = plain(matches.whereIs(match).add("status", "ok").add("info", Body::literal(settings.dump())));
    world.push(*world.find(askerId), agreed, start);
    world.push(guest, agreed, start);
    return ok();
  }

  static MatchPlan planOf(const Json& settings, std::array<int, 2> players) {
    const int league = settings.number("leagueID");
    const int bet = settings.number("goldValue");
    match::Rules rules = Matches::rulesOf(league, settings.number("time", 90));
    rules.goalArea = float(settings.real("goalarea", 1));
    if (settings.number("stadium") == 2) rules.extraWidth = Matches::largeStadiumWidth;
    return {.players = players,
            .rules = rules,
            .league = league,
            .entry = {.gold = bet},
            .prize = {.gold = 2 * bet},
            // An invitation on the team's wall is for a single game, because both players return to the wall after it.
            .winsNeeded = settings.number("fid") ? settings.number("matches", 1) : 0,
            .ball = settings.number("ball", 1)};
  }

  void sayNo(const Player& guest, int askerId) {
    const auto wish = wishes.find(askerId);
    if (wish == wishes.end() || wish->second.friendId != guest.id) return;
    wishes.erase(wish);
    world.push(*world.find(askerId), rejected, plain(emptyObject()));
  }

  void takeBack(const Player& asker) {
    const auto wish = wishes.extract(asker.id);
    const Player* other = wish ? world.find(wish.mapped().friendId) : nullptr;
    if (other) world.push(*other, withdrawn, plain({{"userid", asker.idText()}}));
  }
};

const Enrolled<MatchRequests> enrolled("matchRequests");

}  // namespace
}  // namespace standin
