// Friendships and requests for them, and what a profile says of both. Residents say yes after a moment.
#include <algorithm>

#include "News.h"
#include "core/Commands.h"
#include "core/Words.h"
#include "social/friends/Commands.h"
#include "standin/Subject.h"
#include "standin/Teams.h"

namespace standin {
namespace {

struct Friends : Subject {
  static constexpr size_t friendLimit = 500;
  std::map<int, std::set<int>> askers;  // by the one who is asked

  explicit Friends(World& world) : Subject(world) {
    on(command::friendList, with("username"), [this](const Call& call) { return search(call); });
    on(command::friendList, [this](const Call& call) { return ok(listOf(call.player, call.player.friends).add("fb_connect", false)); });
    on(command::friendRequests,
       [this](const Call& call) { return ok(listOf(call.player, askers[call.player.id]).add("count", askers[call.player.id].size())); });
    on(command::friendRequestCount, [this](const Call& call) {
      return ok({{"count", askers[call.player.id].size()}, {"lastAnnouncementId", this->world.subject<News>().latestId()}});
    });
    onOther(command::addFriend, &Friends::request);
    onOther(command::approveFriend, &Friends::approve);
    onOther(command::rejectFriend, &Friends::reject);
    onOther(command::removeFriend, &Friends::part);
    on(command::approveFriend, with("allfriend"), [this](const Call& call) {
      for (int id : std::set(askers[call.player.id])) approve(call.player, *this->world.find(id));
      return ok();
    });
    on(command::playerData, [this](const Call& call) { return profile(call); });
    // Residents whom the player asked just before the server ended say yes now.
    world.loggedIn.connect(alive, [this](Player& player, World::Members&) {
      for (Player* resident : this->world.residents()) approve(*resident, player);
    });
  }

  void onOther(int command, Answer (Friends::*act)(Player&, Player&)) {
    on(command, [this, act](const Call& call) {
      Player* other = world.find(call.body.number("fid"));
      return other && other != &call.player ? (this->*act)(call.player, *other) : refusal("There is no such player.");
    });
  }

  Answer request(Player& from, Player& to) {
    if (from.friends.size() >= friendLimit) return refusal("limit");
    if (askers[from.id].contains(to.id)) return approve(from, to);
    if (from.friends.contains(to.id) || !askers[to.id].insert(from.id).second) return ok();
    world.push(to, command::friendRequested, plain({{"username", from.name}}));
    if (to.resident) world.after(5, [this, &from, &to] { approve(to, from); });
    return ok();
  }

  Answer approve(Player& asked, Player& asker) {
    if (asked.friends.size() >= friendLimit) return refusal("limit");
    if (!askers[asked.id].erase(asker.id)) return refusal("There is no such request.");
    asked.friends.insert(asker.id);
    asker.friends.insert(asked.id);
    return ok();
  }

  Answer reject(Player& asked, Player& asker) {
    askers[asked.id].erase(asker.id);
    return ok();
  }

  Answer part(Player& one, Player& other) {
    one.friends.erase(other.id);
    other.friends.erase(one.id);
    return ok();
  }

  Answer search(const Call& call) {
    std::vector<int> found;
    for (const auto& [id, player] : world.players)
      if (id != call.player.id && toLower(player.name).find(toLower(call.body.text("username"))) != std::string::npos) found.push_back(id);
    std::stable_partition(found.begin(), found.end(), [&](int id) { return call.player.friends.contains(id); });
    return ok(listOf(call.player, found));
  }

  Body listOf(const Player& viewer, const auto& ids) {
    std::vector<Body> entries;
    for (int id : ids) {
      const Player& player = *world.find(id);
      entries.push_back({{"id", player.idText()},
                         {"username", player.name},
                         {"country", player.country},
                         {"is_friend", viewer.friends.contains(id)},
                         {"req_send", askers[id].contains(viewer.id)},
                         {"type", World::outfit(player)}});
    }
    return {{"friends", entries}};
  }

  Answer profile(const Call& call) {
    const Player* player = world.find(call.body.number("id"));
    if (!player) return refusal("There is no such player.");
    const Club* club = world.subject<Teams>().find(call.player.team.id);
    Body result = world.profile(*player, club && club->invited.contains(player->id));
    return ok(result.add("isFriend", call.player.friends.contains(player->id))
                  .add("friendRequestSent", askers[player->id].contains(call.player.id)));
  }

  void seed() override {
    const std::vector<Player*> residents = world.residents();
    Player& ada = world.player("ada");
    for (size_t i = 0; i < residents.size(); i += 3) {
      askers[ada.id].insert(residents[i]->id);
      if (i >= 9) approve(ada, *residents[i]);
    }
    askers[world.player("bob").id].insert(residents[1]->id);
  }

  void keep(Archive& archive) override { archive("askers", askers); }
};

const Enrolled<Friends> friendsEnrolled("friends");

}  // namespace
}  // namespace standin
