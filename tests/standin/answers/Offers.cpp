// What a player has spent, the bundles that real money buys, rewarded videos and promotion codes.
#include <set>

#include "Payments.h"
#include "Shop.h"
#include "match/Rules.h"
#include "store/ads/Commands.h"
#include "store/campaigns/Commands.h"
#include "store/money/Commands.h"
#include "store/offers/Commands.h"

namespace standin {
namespace {

struct Offers : Subject {
  static constexpr double day = 86400;
  static constexpr int videoGold = 1000;
  static constexpr int videoPause = 600;
  static constexpr int matchVideosADay = 3;

  struct Customer {
    std::map<std::string, int> purchases;     // by product
    std::map<std::string, std::string> told;  // what each bundle holds, as the game has announced it
    std::map<std::string, int> matchVideos;   // claimed on `videoDay`, by kind
    std::set<std::string> codes;
    int videoDay = 0;
    double nextVideo = 0;
    double feastEnd = 0;

    void keep(Archive& archive) {
      archive("purchases", purchases);
      archive("told", told);
      archive("matchVideos", matchVideos);
      archive("codes", codes);
      archive("videoDay", videoDay);
      archive("nextVideo", nextVideo);
      archive("feastEnd", feastEnd);
    }
  };
  std::map<int, Customer> customers;  // by player

  explicit Offers(World& world) : Subject(world) {
    on(command::spending, [this](const Call& call) { return spending(call.player); });
    on(command::announceBundle, [this](const Call& call) {
      customers[call.player.id].told[call.body.text("productId")] = call.body.dump();
      return ok();
    });
    on(command::matchVideoAllowances, [this](const Call& call) { return allowances(call.player); });
    on(command::claimMatchVideo, [this](const Call& call) { return claimMatchVideo(call); });
    on(command::videoForGoldOffer, [this](const Call& call) {
      return ok({{"timeleft", this->world.secondsTo(customers[call.player.id].nextVideo)}, {"reward", videoGold}, {"rewardType", "gold"}});
    });
    on(command::claimVideoForGold, [this](const Call& call) { return claimVideoGold(call.player); });
    on(command::promotionCode, with("code"), [this](const Call& call) { return redeem(call); });

    world.subject<Payments>().paid.connect(
        alive, [this](Player& player, const std::string& product, Body& result) { deliver(player, product, result); });
    world.loggedIn.connect(alive, [this](Player& player, World::Members& result) {
      if (const int left = this->world.secondsTo(customers[player.id].feastEnd)) result.insert_or_assign("kurbanBundleRemainingTime", left);
    });
  }

  void keep(Archive& archive) override { archive("customers", customers); }

  Shop& shop() { return world.subject<Shop>(); }

  Answer spending(const Player& player) {
    const auto& purchases = customers[player.id].purchases;
    std::vector<Body> counts;
    int all = 0;
    for (const auto& [product, count] : purchases) {
      counts.push_back({{"key", product}, {"value", count}});
      all += count;
    }
    const bool removeAds =
        purchases.contains("remove_ads2") || purchases.contains("special_bundle_4") || purchases.contains("cup2018bundle");
    return ok({{"purchasesCount", counts}, {"count", std::to_string(all)}, {"removeAds", removeAds}});
  }

  void deliver(Player& player, const std::string& product, Body& result) {
    Customer& customer = customers[player.id];
    ++customer.purchases[product];
    if (customer.told.contains(product))
      for (const Json& item : Json::parse(customer.told[product]).array("items"))
        giveFromBundle(player, item.text("key"), item.number("value"));
    if (product == "special_bundle_4") {
      player.give({.gold = 100'000, .diamonds = 200});
      player.specialBundle = true;
      shop().giveItem(player, "kombin", 232);
    } else if (product == "cup2018bundle") {
      player.give({.gold = 500'000, .diamonds = 500});
      shop().giveItem(player, "kombin", 231);
    } else if (product == "springbag") {
      const int head = shop().owns(player, "head", 97) ? 98 : 97;
      shop().giveItem(player, "head", head);
      result.add("springBundleProductType", "head").add("springBundleProductID", std::to_string(head));
    }
  }

  void giveFromBundle(Player& player, const std::string& kind, int value) {
    if (kind == "gold") {
      player.give({.gold = value});
    } else if (kind == "diamond") {
      player.give({.diamonds = value});
    } else if (kind == "bundlepower") {
      for (const char* power : match::itemNames) player.powers[power] += value;
    } else if (kind == "stadiumBundle") {
      for (const char* item : {"Drum", "Tourch", "Flag", "Banner", "NameTag", "Jersey"})
        shop().extend(player, std::string("stadium") + item, day);
    } else if (kind.starts_with("stadium") || kind.find('_') != std::string::npos) {
      shop().extend(player, kind, day);
    } else if (kind == "mask") {
      shop().giveItem(player, "gozluk", value + 101);
    } else {
      shop().giveItem(player, kind, value);
    }
  }

  int& matchVideosToday(const Player& player, const std::string& kind) {
    Customer& customer = customers[player.id];
    const int today = int(world.now() / day);
    if (std::exchange(customer.videoDay, today) != today) customer.matchVideos.clear();
    return customer.matchVideos[kind];
  }

  Answer allowances(const Player& player) {
    Body left;
    for (const char* kind : {"matchresultVideoX2Gold", "matchresultVideoX2Point", "matchresultVideoRestoreSupporter"})
      left.add(kind, matchVideosADay - matchVideosToday(player, kind));
    return ok(left);
  }

  Answer claimMatchVideo(const Call& call) {
    const std::string kind = call.body.text("type");
    const int value = call.body.number("value");
    int& claimed = matchVideosToday(call.player, kind);
    if (claimed >= matchVideosADay) return refusal("No more videos today.");
    ++claimed;
    if (kind.ends_with("Gold")) call.player.give({.gold = value});
    if (kind.ends_with("Point")) call.player.points += value;
    if (kind.ends_with("Supporter")) call.player.supporters += value;
    return ok();
  }

  Answer claimVideoGold(Player& player) {
    double& next = customers[player.id].nextVideo;
    if (world.secondsTo(next) > 0) return refusal("Too early.");
    next = world.now() + videoPause;
    player.give({.gold = videoGold});
    return ok({{"gold", player.money().gold}});
  }

  Answer redeem(const Call& call) {
    Player& player = call.player;
    const std::string code = call.body.text("code");
    if (code != "WELCOME" && code != "FEAST") return refusal("That code is not valid.");
    if (!customers[player.id].codes.insert(code).second) return refusal("You have used that code already.");
    if (code == "FEAST") {
      customers[player.id].feastEnd = world.now() + 7 * day;
      return ok({{"message", call.tr("The feast begins at your next login.")}});
    }
    player.give({.gold = 2500, .diamonds = 25});
    return ok({{"message", call.tr("You have got %s gold and %s diamonds.", "2.500", 25)}});
  }
};

const Enrolled<Offers> enrolledOffers("offers");

}  // namespace
}  // namespace standin
