#include "Match.h"

#include <algorithm>

#include "Footballer.h"
#include "MatchCommands.h"
#include "Matches.h"
#include "core/MatchSetup.h"
#include "engine/Clock.h"
#include "match/MatchHost.h"

namespace standin {
namespace {

constexpr int packetRate = 60;
constexpr double firstGathering = 45, longestPick = 60, longestAbsence = 20, remembered = 300;  // seconds
constexpr double betweenGames = 120, nextGameLate = 30;  // for both to come to a series' next game; for the second, once the first has
constexpr int64_t residentReaction = 100'000;            // microseconds
constexpr int lastEmote = 9;

int64_t clockUs() { return int64_t(engine::seconds() * 1e6); }

match::Skills skillsOf(const Player& player) {
  constexpr match::Skills byLevel[] = {{1, 1, 1, 1},
                                       {1.06f, 1.042f, 1.02f, 1.06f},
                                       {1.12f, 1.078f, 1.03f, 1.12f},
                                       {1.16f, 1.114f, 1.05f, 1.16f},
                                       {1.18f, 1.144f, 1.06f, 1.18f},
                                       {1.22f, 1.174f, 1.08f, 1.22f},
                                       {1.26f, 1.21f, 1.09f, 1.28f},
                                       {1.28f, 1.24f, 1.1f, 1.32f},
                                       {1.32f, 1.27f, 1.11f, 1.34f},
                                       {1.36f, 1.3f, 1.2f, 1.36f}};
  auto at = [&](const char* skill) { return byLevel[std::clamp(player.skills.at(skill), 1, 10) - 1]; };
  return {.scale = at("scale").scale, .kick = at("kick").kick, .move = at("move").move, .jump = at("jump").jump};
}

Body simulation(const match::Rules& r) {
  std::vector<Body> skills;
  for (const match::Skills& s : r.skills) skills.push_back({{"scale", s.scale}, {"kick", s.kick}, {"move", s.move}, {"jump", s.jump}});
  return {{"length", r.length},
          {"goalArea", r.goalArea},
          {"continuousPowershot", r.continuousPowershot},
          {"bomb", r.bomb},
          {"goldenGoal", r.goldenGoal},
          {"bombMin", r.bombMin},
          {"bombMax", r.bombMax},
          {"extraWidth", r.extraWidth},
          {"extraHeight", r.extraHeight},
          {"seed", r.seed},
          {"precise", r.precise},
          {"ballGravity", r.ballGravity},
          {"ballSpeed", r.ballSpeed},
          {"ballBounce", r.ballBounce},
          {"ballSize", r.ballSize},
          {"goalLimit", r.goalLimit},
          {"timed", r.timed},
          {"powers", int(r.powers)},
          {"powerSeconds", r.powerSeconds},
          {"timeWasting", r.timeWasting},
          {"hits", r.hits},
          {"skills", skills}};
}

std::optional<int> leaderOf(std::array<int, 2> scores) {
  if (scores[0] == scores[1]) return {};
  return scores[1] > scores[0];
}

}  // namespace

Body resultMessage(const MatchResult& result, const std::string& reason) {
  return {{"type", reason},
          {"won", result.winner ? match::sideOf(*result.winner) : 0},
          {"p1Score", result.scores[0]},
          {"p2Score", result.scores[1]},
          {"withoutpoint", !result.counts},
          {"series", result.wins},
          {"extraGoldForGoals1", result.goalGold(0)},
          {"extraGoldForGoals2", result.goalGold(1)}};
}

Match::Match(World& world, std::string iid, MatchPlan agreed) : iid(std::move(iid)), plan(std::move(agreed)), world_(world) {
  if (plan.winsInRoom) wins_ = *plan.winsInRoom;
  gather();
}

Match::~Match() = default;

int Match::score(int seat) const { return host_->state.players[seat].score; }

int Match::secondsPlayed() const {
  const match::State& state = host_->state;
  if (rules_.timed) return std::max(0, rules_.length - match::clockSeconds(state));
  return int(std::max<int64_t>(0, state.time - rules_.waitUs - rules_.countdownUs) / 1'000'000);
}

bool Match::inGoldenGoal() const { return host_->state.golden; }

void Match::enter(Stage stage) {
  stage_ = stage;
  since_ = engine::seconds();
}

// ---- Before the kick-off

void Match::gather() {
  enter(Stage::Gathering);
  rules_ = plan.rules;
  rules_.seed += uint32_t(games_);
  for (int seat : {0, 1}) {
    Seat& fresh = seats_[seat] = {.peer = seats_[seat].peer, .lastSeen = since_};
    fresh.joined = fresh.ready = player(seat).resident;
    if (plan.ownSkills) rules_.skills[seat] = skillsOf(player(seat));
  }
  match::MatchHost::Listener listener;
  listener.send = [this](int seat, int id, std::string_view bytes) { send(seat, id, bytes); };
  listener.playerLeft = [this](int seat) { silent_ = seat; };
  host_ = std::make_unique<match::MatchHost>(rules_, match::HostSettings{.tickrate = packetRate, .cmdrate = packetRate}, listener);
  moveOn();
}

bool Match::join(const std::shared_ptr<Peer>& peer) {
  if (stage_ == Stage::Over) return false;
  const auto seat = std::ranges::find(plan.players, peer->player);
  if (seat != plan.players.end()) {
    Seat& taken = seats_[size_t(seat - plan.players.begin())];
    taken.peer = peer;
    taken.joined = true;
    if (stage_ == Stage::Gathering && games_ > 0) since_ = engine::seconds();
  } else if (!holds(*peer)) {
    watchers_.push_back({peer});
    countWatchers();
  }
  if (stage_ != Stage::Gathering) peer->push(say::allConnected, raw());
  moveOn();
  return true;
}

void Match::moveOn() {
  if (stage_ == Stage::Gathering && seats_[0].joined && seats_[1].joined) {
    enter(Stage::Picking);
    tellAll(say::allConnected, raw());
  }
  if (stage_ == Stage::Picking && seats_[0].ready && seats_[1].ready) kickOff();
}

Body Match::users(const Peer& asker) const {
  std::vector<Body> both;
  for (int seat : {0, 1})
    both.push_back({{"id", player(seat).idText()},
                    {"no", match::sideOf(seat)},
                    {"me", player(seat).id == asker.player},
                    {"bonusmatchfactor", plan.bonus}});
  return {{"users", both}};
}

void Match::pick(const Peer& peer, std::vector<std::string> powers) {
  if (const auto seat = seatOf(peer); seat && stage_ == Stage::Picking) seats_[*seat].powers = std::move(powers);
}

void Match::ready(Peer& peer) {
  if (const auto seat = seatOf(peer)) seats_[*seat].ready = seats_[*seat].joined;
  for (Watcher& watcher : watchers_) watcher.ready |= watcher.peer.lock().get() == &peer;
  if (stage_ == Stage::Playing) showStart(peer);
  moveOn();
}

void Match::kickOff() {
  enter(Stage::Playing);
  for (int seat : {0, 1}) {
    if (games_ == 0) entries_[seat] = world_.subject<Matches>().takeEntry(player(seat), plan);
    host_->ticks[seat] = int(seats_[seat].powers.size());
    if (auto peer = seats_[seat].peer.lock()) showStart(*peer);
  }
  for (const Watcher& watcher : watchers_)
    if (auto peer = watcher.peer.lock(); peer && watcher.ready) showStart(*peer);
  host_->start(clockUs());
}

void Match::showStart(Peer& peer) const {
  peer.push(say::everyoneReady, raw());
  peer.push(say::settings, plain(settings()));
}

Body Match::settings() const {
  Body all{{"sim", simulation(rules_)},
           {"tickrate", packetRate},
           {"cmdrate", packetRate},
           {"opponentbehind", 0},
           {"goalarea", std::to_string(rules_.goalArea)},
           {"time", std::to_string(rules_.length)},
           {"ball", std::to_string(plan.ball)},
           {"matches", std::to_string(std::max(1, plan.winsNeeded))}};
  for (int seat : {0, 1}) {
    const Player& owner = player(seat);
    const std::string side = "p" + std::to_string(match::sideOf(seat));
    auto owns = [&](const char* item) { return world_.secondsLeft(owner, item) > 0; };
    all.add(side + "supporters", owner.supporters / 10.).add(side + "items", seats_[seat].powers);
    for (const char* item : {"stadiumDrum", "stadiumTourch", "stadiumFlag", "stadiumBanner", "stadiumNameTag"})
      if (owns(item)) all.add(side + "_" + item, true);
    all.add(side + "_stadiumJersey", owns("stadiumJersey") ? owner.jerseyColor : 0);
  }
  return all;
}

// ---- Who is there

std::optional<int> Match::seatOf(const Peer& peer) const {
  for (int seat : {0, 1})
    if (seats_[seat].peer.lock().get() == &peer) return seat;
  return {};
}

bool Match::holds(const Peer& peer) const {
  return seatOf(peer) || std::ranges::any_of(watchers_, [&](const Watcher& watcher) { return watcher.peer.lock().get() == &peer; });
}

bool Match::present(int seat) const {
  const auto peer = seats_[seat].peer.lock();
  return player(seat).resident || (peer && peer->connected);
}

void Match::tell(int seat, int command, const Answer& message) {
  if (auto peer = seats_[seat].peer.lock()) peer->push(command, message);
}

void Match::tellWatchers(int command, const Answer& message) {
  for (const Watcher& watcher : watchers_)
    if (auto peer = watcher.peer.lock()) peer->push(command, message);
}

void Match::tellAll(int command, const Answer& message) {
  for (int seat : {0, 1}) tell(seat, command, message);
  tellWatchers(command, message);
}

int Match::watching() const {
  return int(std::ranges::count_if(watchers_, [](const Watcher& watcher) {
    const auto peer = watcher.peer.lock();
    return peer && peer->connected;
  }));
}

void Match::countWatchers() {
  if (std::exchange(watchersTold_, watching()) != watching()) tellAll(say::watching, plain({{"watching", watching()}}));
}

// ---- In play

void Match::send(int seat, int id, std::string_view bytes) {
  if (auto peer = seats_[seat].peer.lock()) peer->datagram(id, bytes);
  if (id == match::datagram::snapshot && seat != 0) return;
  for (const Watcher& watcher : watchers_)
    if (auto peer = watcher.peer.lock(); peer && watcher.ready) peer->datagram(id, bytes);
}

void Match::inputs(const Peer& peer, std::string_view packet) {
  if (const auto seat = seatOf(peer); seat && stage_ == Stage::Playing) host_->receive(*seat, packet, clockUs());
}

bool Match::usePower(const Peer& peer, const std::string& name, int64_t time) {
  const auto seat = seatOf(peer);
  const match::Item item = match::itemFromName(name.c_str());
  if (!seat || stage_ != Stage::Playing || item == match::Item::None || !match::powerAllowed(rules_, item)) return false;
  host_->usePowerup(*seat, item, time, clockUs());
  auto& powers = seats_[*seat].powers;
  if (auto picked = std::ranges::find(powers, name); picked != powers.end()) powers.erase(picked);
  host_->ticks[*seat] = int(powers.size());
  return true;
}

bool Match::hasPicked(const Peer& peer, const std::string& power) const {
  const auto seat = seatOf(peer);
  return seat && std::ranges::count(seats_[*seat].powers, power);
}

void Match::emote(const Peer& peer, std::string_view byte) {
  const auto seat = seatOf(peer);
  if (!seat || byte.size() != 1) return;
  tell(1 - *seat, say::emote, raw(std::string(byte)));
  if (const int number = uint8_t(byte[0]); number <= lastEmote) tellWatchers(say::chat, plain({{"side", *seat}, {"smiley", number}}));
}

void Match::chat(const Peer& peer, const Json& said) {
  const auto seat = seatOf(peer);
  if (!seat) return;
  Body message{{"side", *seat}};
  if (said.has("text"))
    message.add("text", said.text("text"));
  else
    message.add("typing", said.flag("typing"));
  tell(1 - *seat, say::chat, plain(message));
  tellWatchers(say::chat, plain(message));
}

// Sends the inputs of a player without a game: a resident plays, a test's `Person` stands still. Without inputs he would seem gone.
void Match::actFor(int seat) {
  Seat& own = seats_[seat];
  const int64_t now = host_->matchTime(clockUs());
  if (clockUs() < own.nextThought) return;
  own.nextThought = clockUs() + residentReaction;
  match::InputPacket packet;
  if (player(seat).resident && world_.subject<Matches>().residentsPlay && !host_->paused()) {
    match::InputEvent& move = packet.inputs.emplace_back(nextMove(host_->state, rules_, seat));
    move.time = now + residentReaction / 2;  // a little ahead, so that the other player's game gets it in time
    move.seq = ++own.inputs;
  }
  std::string bytes;
  match::writeInputPacket(packet, bytes);
  host_->receive(seat, bytes, clockUs());
}

double Match::patience() const {
  if (stage_ == Stage::Picking) return longestPick;
  if (games_ == 0) return firstGathering;
  const bool oneWaits = std::ranges::any_of(seats_, [](const Seat& seat) { return seat.joined && !seat.peer.expired(); });
  return oneWaits ? nextGameLate : betweenGames;
}

std::optional<int> Match::late() const {
  auto steps = [](const Seat& seat) { return seat.joined + seat.ready; };
  const auto ahead = leaderOf({steps(seats_[0]), steps(seats_[1])});
  return ahead ? std::optional(1 - *ahead) : std::nullopt;
}

void Match::step() {
  const double now = engine::seconds();
  if (stage_ == Stage::Over) return watchRematch();
  countWatchers();

  if (stage_ == Stage::Playing) {
    for (int seat : {0, 1}) {
      const auto peer = seats_[seat].peer.lock();
      if (present(seat) && !(peer && peer->sendsInputs())) actFor(seat);
    }
    host_->update(clockUs());
    if (const auto seat = std::exchange(silent_, {})) return gone(*seat, "PlayerPacketLoss");
    if (host_->state.phase == match::Phase::Over) finish("TimeUp", {score(0), score(1)}, true);
    return;
  }

  if (now > since_ + patience()) return callOff(late());
  for (int seat : {0, 1}) {
    if (present(seat) || !seats_[seat].joined) seats_[seat].lastSeen = now;
    if (now > seats_[seat].lastSeen + longestAbsence) return callOff(seat);
  }
}

// ---- The end

void Match::leave(const Peer& peer) {
  if (const auto seat = seatOf(peer)) {
    seats_[*seat].peer.reset();
    gone(*seat, "PlayerDisconnected");
  } else if (std::erase_if(watchers_, [&](const Watcher& watcher) { return watcher.peer.lock().get() == &peer; })) {
    countWatchers();
  }
}

// A player who leaves loses by three goals at least. If he was ahead, the other's win counts only in unranked and in team matches.
void Match::gone(int seat, const std::string& reason) {
  if (stage_ == Stage::Over) return;
  if (stage_ != Stage::Playing) return callOff(seat);
  std::array scores{score(0), score(1)};
  const bool wasWinning = leaderOf(scores) == seat;
  if (scores[1 - seat] - scores[seat] < 3) {
    scores[seat] = 0;
    scores[1 - seat] = 3;
  }
  finish(reason, scores, !plan.ranked || plan.league == leagueId::team || !wasWinning);
}

// Ends the wait for a rematch if one of the two has left, or been away for longer than a broken line takes to resume.
void Match::watchRematch() {
  for (int seat : {0, 1}) {
    if (present(seat)) seats_[seat].lastSeen = engine::seconds();
    const bool gone = seats_[seat].peer.expired() || engine::seconds() > seats_[seat].lastSeen + longestAbsence;
    if (!gone || !asksForRematch) continue;
    tell(1 - seat, *std::exchange(asksForRematch, {}) == seat ? say::withdrawRematch : say::rematchDeclined, raw());
  }
}

void Match::wentHome(const Player& player) {
  if (stage_ == Stage::Gathering && games_ > 0) callOff(player.id == plan.players[1]);
}

void Match::callOff(std::optional<int> gone) {
  enter(Stage::Over);
  tellAll(say::opponentLeft, raw());
  if (gone && leaderOf(wins_) == 1 - *gone)
    player(1 - *gone).give(plan.prize);
  else
    for (int seat : {0, 1}) player(seat).give(entries_[seat]);
  engine::fire(plan.ended, MatchResult{.plan = plan, .wins = wins_, .played = false});
}

void Match::finish(const std::string& reason, std::array<int, 2> scores, bool counts) {
  enter(Stage::Over);
  ++games_;
  const auto winner = leaderOf(scores);
  if (winner) ++wins_[*winner];
  const bool last = plan.winsNeeded == 0 || plan.winsInRoom || reason != "TimeUp" || (winner && wins_[*winner] >= plan.winsNeeded);
  const MatchResult result{.plan = plan,
                           .entries = entries_,
                           .scores = scores,
                           .wins = wins_,
                           .winner = winner,
                           .counts = counts,
                           .last = last,
                           .reason = reason};
  world_.subject<Matches>().settle(result);
  for (int seat : {0, 1}) {
    const bool fellSilent = reason == "PlayerPacketLoss" && winner != seat;  // he must not be told that it was the other's line
    tell(seat, say::result, plain(resultMessage(result, fellSilent ? "PacketLoss" : reason)));
  }
  tellWatchers(say::result, plain(resultMessage(result, reason)));
  watchers_.clear();
  last ? engine::fire(plan.ended, result) : gather();
}

bool Match::forgotten() const { return stage_ == Stage::Over && engine::seconds() > since_ + remembered; }

}  // namespace standin
