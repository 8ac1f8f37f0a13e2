#include "Home.h"

#include "match/Bytes.h"
#include "standin/Matches.h"

namespace standin {
namespace {

enum { newVersion = 5000, playersOnline = 5613, newsLine = 5702, ballGold = 7700 };

const Enrolled<Home> enrolled("home");

}  // namespace

Home::Home(World& world) : Subject(world) {
  beforeLogin(newVersion);
  on(newVersion, [](const Call&) { return ok(); });
  on(playersOnline, [this](const Call& call) {  // only the home page and the lobby ask this, so the player has left his match
    if (Match* left = this->world.subject<Matches>().of(call.player)) left->wentHome(call.player);
    return raw(ByteWriter().i32(online()).take());
  });
  on(newsLine, [this](const Call& call) { return plain({{"news", newsFor(call)}}); });
  on(ballGold, [this](const Call& call) {
    const int given = 1 + this->world.roll(3);
    call.player.give({.gold = given});
    return ok({{"given", given}});
  });
}

std::string Home::newsFor(const Call& call) const {
  std::string line = call.tr("Welcome to Online Brisko!");
  if (crowd_ == 0) return line;
  line += "   " + call.tr("Win season matches to climb the leaderboard.") + "   ";
  return line + (world.weekend() ? call.tr("Team matches are on until Sunday night.") : call.tr("Team matches start on Saturday."));
}

// Computes the crowd from the clock, not by `roll`: the server list asks at moments of its own, and would change all later rolls.
int Home::online() const {
  int count = crowd_ > 0 ? crowd_ + int(world.now() / 20) % 12 : 0;
  for (const auto& [id, player] : world.players) count += world.presence(player) != Presence::Away;
  return count;
}

}  // namespace standin
