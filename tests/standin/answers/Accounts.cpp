// Making an account, changing its name and password, and its links to Facebook and the game services.
#include "core/Words.h"
#include "standin/Secret.h"
#include "standin/Subject.h"

namespace standin {
namespace {

struct Accounts : Subject {
  enum { logIn = 100, signUp = 101, ownerOfLink = 104, newPassword = 5604, link = 6014, linkReward = 6015, totals = 6016, newName = 6025 };
  static constexpr Money nameChangePrice{.diamonds = 50};
  static constexpr int linkGold = 1500;

  std::map<std::string, int> owners;  // player ids by link; here a token stands for its Facebook account
  std::set<int> rewarded;
  std::set<std::string> formerNames;
  std::set<int> choseTheirPassword;  // they keep it under a new name; all others get a new one, because nobody has seen theirs

  explicit Accounts(World& world) : Subject(world) {
    for (int command : {signUp, ownerOfLink}) beforeLogin(command);
    on(
        logIn, [this](const Call& call) { return isFormerName(call.body.text("username")); },
        [](const Call&) { return refusal("Who are you?"); });
    on(signUp, [this](const Call& call) { return makeAccount(call); });
    on(ownerOfLink, [this](const Call& call) { return loginOf(call); });
    on(link, [this](const Call& call) { return addLink(call); });
    on(newName, [this](const Call& call) { return rename(call.player, call.body.text("username")); });
    on(newPassword, [this](const Call& call) {
      if (call.body.text("password").size() < 4) return refusal("A password needs at least four characters.");
      call.player.password = call.body.text("password");
      choseTheirPassword.insert(call.player.id);
      return ok();
    });
    on(linkReward, [this](const Call& call) { return ok({{"connectedBefore", rewarded.contains(call.player.id)}, {"gold", linkGold}}); });
    on(totals, [](const Call& call) { return ok({{"win", call.player.wins}, {"supporters", call.player.supporters}}); });
    world.loggedIn.connect(alive, [](Player&, World::Members& result) {
      result.insert({{"usernameChangePrice", nameChangePrice.diamonds}, {"usernameChangeCurrency", "diamond"}});
    });
  }

  static std::vector<std::string> linksIn(const Call& call) {
    std::vector<std::string> links;
    for (const std::string kind : {"token", "gameServicesId"})
      if (!call.body.text(kind).empty()) links.push_back(kind + ":" + call.body.text(kind));
    return links;
  }

  Answer makeAccount(const Call& call) {
    const std::string name = call.body.text("username");
    if (name.empty()) return refusal("A name is needed.");
    if (world.find(name)) return refusal("That name is taken.");
    Player& player = world.player(name);
    player.password = secretWord(12);
    player.firstSeason = world.season;
    player.country = call.body.text("country");  // empty if the device doesn't know it
    for (const std::string& key : linksIn(call)) owners[key] = player.id;
    return plain({{"status", "ok"}, {"username", name}, {"password", player.password}});
  }

  Answer loginOf(const Call& call) {
    for (const std::string& key : linksIn(call))
      if (const Player* owner = owners.contains(key) ? world.find(owners[key]) : nullptr)
        return ok({{"username", owner->name}, {"password", owner->password}});
    return refusal("No account");
  }

  Answer addLink(const Call& call) {
    const auto links = linksIn(call);
    if (links.empty()) return refusal("Nothing to link.");
    const int before = std::exchange(owners[links.front()], call.player.id);
    if (call.body.has("token") && rewarded.insert(call.player.id).second) call.player.give({.gold = linkGold});
    return ok({{"unlinked", before != 0 && before != call.player.id}});
  }

  // A login under such a name makes no new player, as one under any other would.
  bool isFormerName(const std::string& name) { return formerNames.contains(toLower(name)) && !world.find(name); }

  Answer rename(Player& player, const std::string& name) {
    const Player* owner = world.find(name);
    if (name.empty() || (owner && owner != &player)) return refusal("That name is taken.");
    if (!player.pay(nameChangePrice)) return refusal("You don't have enough diamond.");
    formerNames.insert(toLower(std::exchange(player.name, name)));
    if (!choseTheirPassword.contains(player.id)) player.password = secretWord(12);
    return ok({{"username", name}, {"password", player.password}});
  }

  void keep(Archive& archive) override {
    archive("owners", owners);
    archive("rewarded", rewarded);
    archive("formerNames", formerNames);
    archive("choseTheirPassword", choseTheirPassword);
  }
};

const Enrolled<Accounts> enrolled("accounts");

}  // namespace
}  // namespace standin
