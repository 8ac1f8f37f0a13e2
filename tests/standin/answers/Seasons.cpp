#include "Seasons.h"

#include <cmath>

namespace standin {
namespace {

enum { seasonState = 5610 };

constexpr int hour = 3600, week = 7 * 24 * hour, firstFriday = 44 * hour;  // the epoch began on a Thursday
constexpr int diamondsFor[] = {500, 250, 100};                             // as on campaign/season.jpg

const Enrolled<Seasons> seasonsEnrolled("seasons");

}  // namespace

Seasons::Seasons(World& world) : Subject(world) {
  on(seasonState, [this](const Call& call) { return state(call.player); });
}

void Seasons::seed() {
  world.season = 38;
  end_ = nextEnd();
  for (const auto& [id, player] : world.players) last_[id] = player.points + id * 7919 % 400;
}

void Seasons::keep(Archive& archive) {
  archive("season", world.season);
  archive("end", end_);
  archive("last", last_);
}

void Seasons::step() {
  for (; end_ > 0 && world.now() >= end_; end_ += week) finish();
}

int Seasons::lastPoints(const Player& player) const {
  const auto found = last_.find(player.id);
  return found == last_.end() ? 0 : found->second;
}

// Seasons end on Fridays at 20:00, as a note in the rooms says.
double Seasons::nextEnd() const { return world.now() + week - std::fmod(world.now() - firstFriday, week); }

// Counts from the player's own first season, because from the second on the game says that the one before has ended.
Answer Seasons::state(const Player& player) const {
  const int minutes = int(nextEnd() - world.now()) / 60;
  return ok({{"remainingDays", minutes / (24 * 60)},
             {"remainingHours", minutes / 60},
             {"remainingMinutes", minutes},
             {"season", 1 + world.season - player.firstSeason}});
}

void Seasons::finish() {
  for (auto& [id, player] : world.players) {
    const int place = world.rank(player);
    if (place <= int(std::size(diamondsFor))) player.give({.diamonds = diamondsFor[place - 1]});
    last_[id] = player.points;
  }
  // Residents begin with some points, as if they had played already.
  for (auto& [id, player] : world.players) player.points = player.resident ? (3 * player.wins + player.draws) / 4 : 0;
  ++world.season;
}

}  // namespace standin
