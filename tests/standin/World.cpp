#include "World.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <random>
#include <set>
#include <stdexcept>

#include "Matches.h"
#include "Residents.h"
#include "Subject.h"
#include "core/Words.h"
#include "engine/Clock.h"

namespace standin {
namespace {

constexpr int firstPlayerId = 1001;
constexpr double secondsPerDay = 86400;

struct Enrolment {
  const std::type_info* type;
  std::function<std::unique_ptr<Subject>(World&)> make;
};

std::map<std::string, Enrolment>& enrolments() {
  static std::map<std::string, Enrolment> all;
  return all;
}

std::set<int> unansweredCommands;

int daysSinceSaturday(double moment) { return int(moment / secondsPerDay + 5) % 7; }  // the epoch began on a Thursday

}  // namespace

struct World::Inner {
  using Handler = std::function<Answer(const Call&)>;
  struct Command {
    std::vector<std::pair<Meaning, Handler>> meanings;
    Handler whole, byDefault;
    bool beforeLogin = false;

    const Handler& handlerOf(const Call& call) const {
      for (const auto& [meaning, handler] : meanings)
        if (meaning(call)) return handler;
      return whole ? whole : byDefault;
    }
  };

  std::map<int, Command> commands;
  std::vector<int> doubled;
  std::map<std::string, std::unique_ptr<Subject>> subjects;
  std::set<const Subject*> seeded;
  std::vector<std::weak_ptr<Peer>> peers;
  std::multimap<double, std::function<void()>> due;
  double shift = 0;
  std::mt19937 chance{7};
};

World::World() : inner_(std::make_unique<Inner>()) {
  for (const auto& [name, enrolment] : enrolments()) subject(*enrolment.type);
}

World::~World() = default;

// ---- The clock

double World::now() const { return engine::epochSeconds() + inner_->shift; }

int World::secondsTo(double moment) const { return int(std::clamp(std::ceil(moment - now()), 0., 2e9)); }

void World::shift(double seconds) {
  inner_->shift += seconds;
  step();
}

bool World::weekend() const { return daysSinceSaturday(now()) < 2; }

void World::shiftToWeekend() { shift((7 - daysSinceSaturday(now())) % 7 * secondsPerDay); }

int World::calendarDay(double moment) {
  const auto seconds = time_t(moment);
  tm local{};
  localtime_r(&seconds, &local);
  return int((moment + double(local.tm_gmtoff)) / secondsPerDay);
}

void World::after(double seconds, std::function<void()> fn) { inner_->due.emplace(now() + seconds, std::move(fn)); }

void World::step() {
  auto& due = inner_->due;
  for (size_t left = due.size(); left > 0 && !due.empty() && due.begin()->first <= now(); --left) due.extract(due.begin()).mapped()();
  for (auto& [name, subject] : inner_->subjects) subject->step();
}

int World::roll(int n) { return n > 0 ? int(inner_->chance() % unsigned(n)) : 0; }

// ---- Players

Player& World::player(const std::string& name) {
  if (Player* known = find(name)) return *known;
  const int id = players.empty() ? firstPlayerId : players.rbegin()->first + 1;
  Player& fresh = players[id];
  fresh.id = id;
  fresh.name = name;
  return fresh;
}

Player* World::find(const std::string& name) {
  const std::string wanted = toLower(name);  // ignores case, because the login form sends no capitals
  for (auto& [id, player] : players)
    if (toLower(player.name) == wanted) return &player;
  return nullptr;
}

Player* World::find(int id) {
  auto found = players.find(id);
  return found == players.end() ? nullptr : &found->second;
}

std::vector<Player*> World::residents() {
  std::vector<Player*> all;
  for (auto& [id, player] : players)
    if (player.resident) all.push_back(&player);
  return all;
}

Presence World::presence(const Player& player) {
  if (subject<Matches>().of(player)) return Presence::Busy;
  if (player.resident) return player.presence;
  const bool there = std::ranges::any_of(peersOf(player), [](const auto& peer) { return peer->connected; });
  return there ? Presence::Online : Presence::Away;
}

int World::rank(const Player& player) const {
  return 1 + int(std::ranges::count_if(players, [&](const auto& entry) {
           const Player& other = entry.second;
           return other.points != player.points ? other.points > player.points : other.id < player.id;
         }));
}

int World::secondsLeft(const Player& player, const std::string& timed) const {
  return player.timed.contains(timed) ? secondsTo(player.timed.at(timed)) : 0;
}

Body World::outfit(const Player& player) {
  Body parts;
  for (const auto& [part, item] : player.outfit) parts.add(part, item);
  return parts;
}

Body World::profile(const Player& player, bool invited) const {
  Body skills;
  for (const auto& [skill, level] : player.skills) skills.add(skill, Body{{"level", level}});
  Body clan{{"hasclan", player.team.id != 0}, {"requestsent", invited}};
  if (player.team.id) clan.add("clanid", player.team.id).add("name", player.team.name).add("icon", player.team.icon);
  return {{"stats", Body{{"points", player.points},
                         {"rank", rank(player)},
                         {"win", player.wins},
                         {"lose", player.losses},
                         {"draw", player.draws},
                         {"average", player.average}}},
          {"user", Body{{"id", player.idText()},
                        {"username", player.name},
                        {"country", player.country},
                        {"gold", std::to_string(player.money().gold)},
                        {"diamond", std::to_string(player.money().diamonds)},
                        {"supporters", std::to_string(player.supporters)},
                        {"specialBundle", int(player.specialBundle)},
                        {"lastmatches", player.lastMatches}}},
          {"preferences", outfit(player)},
          {"skill", skills},
          {"clan", clan}};
}

Body World::objectOf(const Members& members) {
  Body object;
  for (const auto& [key, value] : members) object.add(key, value);
  return object;
}

// ---- Sessions and calls

void World::admit(const std::shared_ptr<Peer>& peer) {
  std::erase_if(inner_->peers, [](const auto& known) { return known.expired(); });
  inner_->peers.push_back(peer);
}

std::vector<std::shared_ptr<Peer>> World::peersOf(const Player& player, Line line) {
  std::vector<std::shared_ptr<Peer>> found;
  for (const auto& known : inner_->peers)
    if (auto peer = known.lock(); peer && peer->player == player.id && peer->line == line) found.push_back(std::move(peer));
  return found;
}

void World::push(const Player& to, int command, const Answer& message, Line line) {
  for (const auto& peer : peersOf(to, line)) peer->push(command, message);
}

Answer World::hear(const std::shared_ptr<Peer>& peer, int command, std::string_view payload) {
  const Inner::Command& known = inner_->commands[command];
  Player* asker = find(peer->player);
  if (!asker && !known.beforeLogin) return refusal("Log in first.");
  static Player stranger;
  if (!asker) asker = &(stranger = {});
  const Call call{command, *asker, peer, Json::parse(payload), payload};
  if (const auto& handler = known.handlerOf(call)) {
    Answer answer = handler(call);
    if (!answer.why.empty()) answer.payload = refusal(call.tr(answer.why)).payload;
    return answer;
  }
  if (unansweredCommands.insert(command).second) std::fprintf(stderr, "The stand-in server has no answer to %i.\n", command);
  return refusal("Unknown command.");
}

std::vector<int> World::takeUnanswered() {
  const std::set<int> taken = std::exchange(unansweredCommands, {});
  return {taken.begin(), taken.end()};
}

const std::vector<int>& World::doubled() const { return inner_->doubled; }

// ---- Subjects

void enrol(std::string name, const std::type_info& type, std::function<std::unique_ptr<Subject>(World&)> make) {
  if (!enrolments().emplace(name, Enrolment{&type, std::move(make)}).second) throw std::logic_error("Two subjects are named " + name);
}

// Made when first asked for, so that a constructor may use another subject.
Subject& World::subject(const std::type_info& type) {
  for (const auto& [name, enrolment] : enrolments()) {
    if (*enrolment.type != type) continue;
    auto& made = inner_->subjects[name];
    if (!made) made = enrolment.make(*this);
    return *made;
  }
  throw std::logic_error(std::string("This subject is not enrolled: ") + type.name());
}

void World::seed(Subject& subject) {
  if (!inner_->seeded.insert(&subject).second) return;
  seed<Residents>();
  subject.seed();
}

void World::seed() {
  for (auto& [name, subject] : inner_->subjects) seed(*subject);
}

std::string World::saved() {
  Archive archive;
  archive("shift", inner_->shift);
  archive("players", players);
  Body subjects;
  for (auto& [name, subject] : inner_->subjects) {
    Archive own;
    subject->keep(own);
    if (!own.written().text().empty()) subjects.add(name, own.written());
  }
  archive("subjects", subjects);
  return archive.written().text();
}

void World::restore(const std::string& saved) {
  const Json all = Json::parse(saved);
  Archive archive(all);
  archive("shift", inner_->shift);
  archive("players", players);
  for (auto& [name, subject] : inner_->subjects) {
    if (!all.has("subjects." + name)) continue;
    Archive own(all.object("subjects." + name));
    subject->keep(own);
    inner_->seeded.insert(subject.get());
  }
}

namespace {
std::function<Answer(const Call&)> withoutReply(std::function<void(const Call&)> listener) {
  return [listener = std::move(listener)](const Call& call) {
    listener(call);
    return Answer{};
  };
}
}  // namespace

void Subject::on(int command, Handler handler) {
  if (std::exchange(world.inner_->commands[command].whole, std::move(handler))) world.inner_->doubled.push_back(command);
}

void Subject::on(int command, Meaning meaning, Handler handler) {
  world.inner_->commands[command].meanings.emplace_back(std::move(meaning), std::move(handler));
}

void Subject::hear(int command, Listener listener) { on(command, withoutReply(std::move(listener))); }

void Subject::hear(int command, Meaning meaning, Listener listener) { on(command, std::move(meaning), withoutReply(std::move(listener))); }

void Subject::byDefault(int command, Handler handler) { world.inner_->commands[command].byDefault = std::move(handler); }

void Subject::beforeLogin(int command) { world.inner_->commands[command].beforeLogin = true; }

}  // namespace standin
