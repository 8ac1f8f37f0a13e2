// What people need of the stand-in, but tests don't, because tests log in under any name, and move the clock instead of waiting.
#include <algorithm>
#include <set>

#include "standin/Residents.h"
#include "standin/Subject.h"
#include "standin/answers/Progress.h"

namespace standin {
namespace {

enum { logIn = 100 };

struct Strangers : Subject {
  std::set<int> welcomed;

  explicit Strangers(World& world) : Subject(world) {
    on(
        logIn, [this](const Call& call) { return isUnknown(call.body.text("username")); },
        [](const Call&) { return refusal("There is no player of this name."); });
    world.loggedIn.connect(alive, [this](Player& player, World::Members& result) { welcome(player, result); });
  }

  bool isUnknown(const std::string& name) const { return !name.empty() && !world.find(name); }

  // Wheel and bag can be tried on the first evening.
  void welcome(const Player& player, World::Members& result) {
    const bool seeded = player.name == Residents::captain || player.name == Residents::newcomer;
    if (seeded || !welcomed.insert(player.id).second) return;
    int& spins = world.subject<Wheel>().of(player).spins;
    spins = std::max(spins, 1);
    result.insert_or_assign("spinRight", spins);
    world.subject<Bags>().of(player).readyAt = world.now();
  }

  void keep(Archive& archive) override { archive("welcomed", welcomed); }
};

const Enrolled<Strangers> enrolled("strangers");

}  // namespace
}  // namespace standin
