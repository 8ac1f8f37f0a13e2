// The season's rooms and the special ones: their terms, and how many search and play in them.
#include "standin/Matches.h"

namespace standin {
namespace {

struct Leagues : Subject {
  enum { seasonList = 6002, liveCounts = 6003, specialList = 6010 };
  struct Room {
    int id;
    League terms;
    int crowd;  // of the demonstration
    const char* name = "";
    const char* background = "";
    std::vector<std::string> features{};
  };
  const std::vector<Room> season{
      {0, {.prize = {.gold = 100}}, 420, "Amateur", "amateur"},
      {3, {.entry = {.gold = 250}, .prize = {.gold = 500}}, 260, "Star", "star"},
      {5, {.entry = {.gold = 2500}, .prize = {.gold = 5000}}, 90, "Legend", "legend"},
      {11, {.entry = {.gold = 50'000}, .prize = {.gold = 100'000}, .seconds = 120}, 24, "Champions", "master"},
      {12, {.entry = {.diamonds = 10}, .prize = {.diamonds = 18}}, 36, "Fantastic", "fantastic"},
      {18, {.entry = {.gold = 100}, .prize = {.gold = 300}, .seconds = 60}, 150, "Event Room", "255,140,190"},
  };
  const std::vector<Room> special{
      {.id = 7, .terms = {.entry = {.gold = 500}, .prize = {.gold = 1000}}, .crowd = 110, .features = {"continuous_powershot"}},
      {.id = 10, .terms = {.entry = {.gold = 200}, .prize = {.gold = 400}}, .crowd = 70, .features = {"no_powers", "random_power"}},
      {.id = 20, .terms = {.entry = {.gold = 1000}, .prize = {.gold = 2000}}, .crowd = 140, .features = {"bomb"}},
  };
  Matches& matches = world.subject<Matches>();
  bool crowded = false;

  explicit Leagues(World& world) : Subject(world) {
    on(seasonList, [this](const Call&) { return list(season); });
    on(specialList, [this](const Call&) { return list(special); });
    on(liveCounts, [this](const Call&) { return counts(); });
  }

  void seed() override {
    crowded = true;
    for (const auto* rooms : {&season, &special}) publish(*rooms);
  }

  // Sets the terms of rooms that a player is shown. In an empty world all others are free.
  void publish(const std::vector<Room>& rooms) {
    for (const Room& room : rooms) matches.leagues.try_emplace(room.id, room.terms);
  }

  Answer list(const std::vector<Room>& rooms) {
    publish(rooms);
    auto amount = [](Money money) { return money.gold + money.diamonds; };
    auto currency = [](Money money) { return money.diamonds ? "diamond" : "gold"; };
    std::vector<Body> leagues;
    for (const Room& room : rooms) {
      const League terms = matches.league(room.id);
      leagues.push_back({{"leagueId", room.id},
                         {"name_en", room.name},
                         {"entryPrice", std::to_string(amount(terms.entry))},
                         {"entryType", currency(terms.entry)},
                         {"price", amount(terms.prize)},
                         {"prizeType", currency(terms.prize)},
                         {"win", 3},
                         {"length", std::to_string(terms.seconds)},
                         {"background", room.background},
                         {"features", room.features}});
    }
    return ok({{"leagues", leagues}});
  }

  Answer counts() {
    Body all;
    for (const auto* rooms : {&season, &special})
      for (const Room& room : *rooms) {
        int playing = crowded ? 2 * (room.crowd + world.roll(4)) : 0;
        for (const Match* match : matches.running()) playing += match->plan.ranked && match->plan.league == room.id ? 2 : 0;
        const int searching = crowded ? room.crowd / 12 + world.roll(5) : 0;
        all.add("league-" + std::to_string(room.id), Body{{"searching", searching}, {"playing", playing}});
      }
    return ok(all);
  }
};

const Enrolled<Leagues> leaguesEnrolled("leagues");

}  // namespace
}  // namespace standin
