// What the home page and the lobby ask for themselves: who is online, the season's clock, a line of news, and gold for the ball.
#include <cmath>

#include "match/Bytes.h"
#include "standin/Matches.h"

namespace standin {
namespace {

enum { newVersion = 5000, seasonState = 5610, playersOnline = 5613, newsLine = 5702, ballGold = 7700 };

struct Home : Subject {
  int crowd = 0;  // who is online besides the world's own players

  explicit Home(World& world) : Subject(world) {
    beforeLogin(newVersion);
    on(newVersion, [](const Call&) { return ok(); });
    on(playersOnline, [this](const Call& call) {  // which no other page asks
      if (Match* left = this->world.subject<Matches>().of(call.player)) left->wentHome();
      return raw(ByteWriter().i32(online()).take());
    });
    on(newsLine, [this](const Call& call) { return plain({{"news", newsFor(call)}}); });
    on(seasonState, [this](const Call&) { return season(); });
    on(ballGold, [this](const Call& call) {
      const int given = 1 + this->world.roll(3);
      call.player.give({.gold = given});
      return ok({{"given", given}});
    });
  }

  std::string newsFor(const Call& call) const {
    std::string line = call.tr("Welcome to Online Brisko!");
    if (crowd == 0) return line;
    line += "   " + call.tr("Win season matches to climb the leaderboard.") + "   ";
    return line + (world.weekend() ? call.tr("Team matches are on until Sunday night.") : call.tr("Team matches start on Saturday."));
  }

  int online() {
    int count = crowd > 0 ? crowd + world.roll(12) : 0;
    for (const auto& [id, player] : world.players) count += world.presence(player) != Presence::Away;
    return count;
  }

  // From one Friday at 20:00 to the next, as the rooms' own note tells.
  Answer season() const {
    constexpr int hour = 3600, week = 7 * 24 * hour, firstFriday = 44 * hour;  // time began on a Thursday
    const int minutes = int(week - std::fmod(world.now() - firstFriday, week)) / 60;
    return ok({{"remainingDays", minutes / (24 * 60)},
               {"remainingHours", minutes / 60},
               {"remainingMinutes", minutes},
               {"season", world.season}});
  }

  void seed() override { crowd = 1180; }
};

const Enrolled<Home> enrolled("home");

}  // namespace
}  // namespace standin
