// Who a session belongs to, and what everybody may read of a player.
#include "standin/Subject.h"

namespace standin {
namespace {

enum { logIn = 100, loggedOnElsewhere = 102, logOut = 103, joinLobby = 201, ownProfile = 5601, wear = 5602, profileOf = 5603 };

struct Login : Subject {
  explicit Login(World& world) : Subject(world) {
    for (int command : {logIn, logOut, joinLobby}) beforeLogin(command);
    on(logIn, with("userid"), [this](const Call& call) { return enterChat(call); });
    on(logIn, [this](const Call& call) { return enter(call); });
    hear(logOut, [](const Call& call) { call.peer->player = 0; });
    on(joinLobby, [](const Call&) { return ok(); });
    byDefault(ownProfile, [&world](const Call& call) { return ok(world.profile(call.player)); });
    byDefault(profileOf, [&world](const Call& call) {
      const Player* player = world.find(call.body.number("id"));
      return player ? ok(world.profile(*player)) : refusal("There is no such player.");
    });
    byDefault(wear, [](const Call& call) {
      for (auto& [part, item] : call.player.outfit) item = call.body.number(part.substr(0, part.size() - 2) + "Id", item);
      return Answer{};
    });
  }

  Answer enter(const Call& call) {
    const std::string name = call.body.text("username"), password = call.body.text("password");
    if (name.empty() || (call.line() != Line::Lobby && !world.find(name))) return refusal("Who are you?");
    Player& player = world.player(name);
    if (player.password.empty() && !player.resident) player.password = password;
    if (player.resident || player.password != password) return refusal("Wrong password.");
    if (call.line() == Line::Lobby) sendOthersAway(player, *call.peer);
    call.peer->player = player.id;
    World::Members result{{"serverCountry", player.country}, {"spinRight", 0}, {"kurbanBundleRemainingTime", 0}, {"daysSinceLastLogin", 0}};
    if (call.line() == Line::Lobby) world.loggedIn.emit(player, result);
    return ok(World::objectOf(result));
  }

  void sendOthersAway(const Player& player, const Peer& newest) {
    for (const auto& other : world.peersOf(player)) {
      if (other.get() == &newest || !other->sendsInputs()) continue;  // leaves out a test's `Person`, who may act in the player's name
      other->push(loggedOnElsewhere, plain({}));
      other->player = 0;
    }
  }

  // The chat server asks for no password.
  Answer enterChat(const Call& call) {
    const Player* player = world.find(call.body.number("userid"));
    if (!player) return refusal("Who are you?");
    call.peer->player = player->id;
    call.peer->line = Line::Chat;
    return plain({{"status", "ok"}, {"ip", "127.0.0.1"}});
  }
};

const Enrolled<Login> enrolled("login");

}  // namespace
}  // namespace standin
