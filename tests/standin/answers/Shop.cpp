#include "Shop.h"

#include <algorithm>

#include "Progress.h"
#include "core/Commands.h"
#include "engine/Files.h"

namespace standin {
namespace {

struct SpecialProduct {
  const char* key;
  int diamonds;
  int days;
};
constexpr SpecialProduct specialProducts[] = {{"x2_gold", 20, 1},         {"x2_supporter", 20, 1},  {"x2_point", 25, 1},
                                              {"combined_ticket", 30, 1}, {"extra_power", 15, 1},   {"stadiumDrum", 10, 7},
                                              {"stadiumTourch", 10, 7},   {"stadiumFlag", 10, 7},   {"stadiumBanner", 10, 7},
                                              {"stadiumNameTag", 20, 7},  {"stadiumJersey", 20, 7}, {"stadiumBundle", 60, 7}};
constexpr int powersInAPack = 10;
constexpr double secondsADay = 86400;

std::string powerOfPack(const std::string& pack) { return pack.substr(0, pack.size() - 2); }

// A subject of its own, because the shop is saved, and a restored subject isn't seeded again.
struct Bargains : Subject {
  using Subject::Subject;
  void seed() override { world.subject<Shop>().offerBargains(); }
};

const Enrolled<Shop> enrolledShop("shop");
const Enrolled<Bargains> enrolledBargains("bargains");

}  // namespace

Body balancesOf(const Player& player) { return {{"gold", player.money().gold}, {"diamond", player.money().diamonds}}; }

Answer tooPoorFor(Money price) { return refusal(price.diamonds > 0 ? "Not Enough Diamond!" : "Not Enough Gold"); }

Shop::Shop(World& world) : Subject(world) {
  on(command::catalogue, [this](const Call&) { return catalogue(); });
  on(command::ownedItems, [this](const Call& call) { return ownedItems(call); });
  on(command::buyItem, [this](const Call& call) { return buyItem(call); });
  on(command::buyPowerUp, [this](const Call& call) { return buyPowerPack(call); });
  on(command::specialProduct, [this](const Call& call) { return specialProduct(call); });
  on(command::specialItemTimes, [this](const Call& call) { return specialTimes(call); });
  on(command::powerUps, [](const Call& call) {
    Body stock = emptyObject();
    for (const auto& [power, count] : call.player.powers) stock.add(power, count);
    return ok(stock);
  });
}

void Shop::offerBargains() {
  // These are dear, because bundles hold only the dearest items.
  prices = {{{"head", 30}, 900'000},    {{"sapka", 18}, 300'000},     {{"krampon", 12}, 500'000},    {{"gozluk", 12}, 400'000},
            {{"gozluk", 115}, 600'000}, {{"gozluk", 116}, 6'000'000}, {{"gozluk", 117}, 20'000'000}, {{"kombin", 206}, 30'000'000}};
  discounts = {{{"head", 4}, 25}, {{"forma", 3}, 40}, {{"sapka", 6}, 50}, {{"gozluk", 103}, 30}, {{"kombin", 202}, 20}};
  videosNeeded = {{{"head", 7}, 3}, {{"krampon", 5}, 2}, {{"gozluk", 5}, 2}, {{"kuyruk", 5}, 3}};
}

void Shop::keep(Archive& archive) { archive("wardrobes", wardrobes_); }

void Shop::Wardrobe::keep(Archive& archive) {
  archive("owned", owned);
  archive("watched", watched);
}

// From the start a player owns what he wears.
Shop::Wardrobe& Shop::wardrobeOf(const Player& player) {
  const auto [found, first] = wardrobes_.try_emplace(player.id);
  if (first)
    for (const auto& [part, id] : player.outfit)
      if (id > 0) found->second.owned[part == "yakaid" ? "forma" : part.substr(0, part.size() - 2)].insert(id);
  return found->second;
}

void Shop::giveItem(const Player& player, const std::string& kind, int id) { wardrobeOf(player).owned[kind].insert(id); }

bool Shop::owns(const Player& player, const std::string& kind, int id) { return wardrobeOf(player).owned[kind].contains(id); }

void Shop::extend(Player& player, const std::string& timed, double seconds) {
  player.timed[timed] = std::max(player.timed[timed], world.now()) + seconds;
}

// The catalogue of offline play, which names every item that has a picture.
const Json& Shop::packaged() {
  if (!packaged_.isObject()) packaged_ = Json::parse(engine::readFile("offline.json")).object("store");
  return packaged_;
}

// A single power costs twice its share of a pack.
Body Shop::powerPrices() {
  const Json packs = packaged().object("itemGoldOrDiamond");
  Body prices;
  for (const std::string& pack : packs.keys()) {
    if (!pack.ends_with("10")) continue;
    const int gold = packs.number(pack + ".gold"), diamonds = packs.number(pack + ".diamond");
    prices.add(pack, Body{{"gold", gold}, {"diamond", diamonds}});
    prices.add(powerOfPack(pack), Body{{"gold", gold / 5}, {"diamond", (diamonds + 4) / 5}});
  }
  return prices;
}

int Shop::priceOf(const Item& item) {
  return prices.contains(item) ? prices[item] : packaged().number(item.first + "." + std::to_string(item.second));
}

Answer Shop::catalogue() {
  Body all;
  all.add("available", Body::literal(packaged().object("available").dump()));
  for (const std::string& kind : packaged().object("available").keys()) {
    Body listed;
    for (const std::string& id : packaged().object(kind).keys()) listed.add(id, std::to_string(priceOf({kind, std::stoi(id)})));
    all.add(kind, listed);
  }
  std::vector<Body> discounted, videos;
  for (const auto& [item, percent] : discounts) discounted.push_back({{"type", item.first}, {"id", item.second}, {"discount", percent}});
  for (const auto& [item, count] : videosNeeded) videos.push_back({{"type", item.first}, {"id", item.second}, {"watchCount", count}});
  return ok(all.add("itemGoldOrDiamond", powerPrices()).add("discountedItems", discounted).add("videoProducts", videos));
}

Answer Shop::ownedItems(const Call& call) {
  const Wardrobe& wardrobe = wardrobeOf(call.player);
  std::vector<Body> purchases, watched;
  for (const auto& [kind, ids] : wardrobe.owned) purchases.push_back({{"object", kind}, {"purchase", ids}});
  for (const auto& [kind, counts] : wardrobe.watched)
    for (const auto& [id, count] : counts) watched.push_back({{"object", kind}, {"objectid", id}, {"watchedCount", count}});
  return ok({{"purchases", purchases}, {"watched_video_products", watched}});
}

Answer Shop::buyItem(const Call& call) {
  const Item item{call.body.text("object"), call.body.number("objectid")};
  const auto& [kind, id] = item;
  const std::string path = kind + "." + std::to_string(id);
  if (owns(call.player, kind, id)) return refusal("You already have this item.");
  if (call.body.flag("watchvideo") && videosNeeded.contains(item)) return watchVideo(call, item);
  if (call.body.flag("watchvideo") || videosNeeded.contains(item) || packaged().text("available." + path) != "Y")
    return refusal("That is not for sale.");

  const float listed = float(priceOf(item));
  const Money price{.gold = int(listed - listed * (discounts.contains(item) ? float(discounts[item]) / 100 : 0))};
  if (!call.player.pay(price)) return tooPoorFor(price);
  giveItem(call.player, kind, id);
  world.subject<Events>().advance(call.player, "purchaseItem");
  return ok(balancesOf(call.player));
}

Answer Shop::watchVideo(const Call& call, const Item& item) {
  const int watched = ++wardrobeOf(call.player).watched[item.first][item.second];
  if (watched < videosNeeded[item]) return ok({{"watchCount", watched}});
  giveItem(call.player, item.first, item.second);
  return ok(balancesOf(call.player));
}

Answer Shop::buyPowerPack(const Call& call) {
  const std::string key = call.body.text("item");
  const Json listed = Json::parse(powerPrices().text()).object(key);
  if (key.empty() || !listed.isObject()) return refusal("That is not for sale.");
  const Money price{listed.number("gold"), listed.number("diamond")};
  if (!call.player.pay(price)) return tooPoorFor(price);
  const bool pack = key.ends_with("10");
  call.player.powers[pack ? powerOfPack(key) : key] += pack ? powersInAPack : 1;
  return ok(balancesOf(call.player));
}

Answer Shop::specialProduct(const Call& call) {
  if (call.body.text("productID").empty()) {
    std::vector<Body> products;
    for (const SpecialProduct& product : specialProducts)
      products.push_back({{"id", products.size() + 1}, {"diamond", product.diamonds}, {"enabled", true}});
    return ok({{"products", products}});
  }

  const size_t index = size_t(call.body.number("productID")) - 1;
  if (index >= std::size(specialProducts)) return refusal("That is not for sale.");
  const SpecialProduct& bought = specialProducts[index];
  const Money price{.diamonds = bought.diamonds};
  if (!call.player.pay(price)) return tooPoorFor(price);
  for (const SpecialProduct& product : specialProducts) {
    const std::string_view key = product.key;
    const bool included = bought.key == std::string_view("stadiumBundle") ? key.starts_with("stadium") : key == bought.key;
    if (included && key != "stadiumBundle") extend(call.player, product.key, bought.days * secondsADay);
  }
  call.player.jerseyColor = std::clamp(call.body.number("color", call.player.jerseyColor), 1, 10);
  return ok({{"purchase", Body{{"diamond", call.player.money().diamonds}}}});
}

Answer Shop::specialTimes(const Call& call) {
  Body times{{"permanent", emptyObject()}, {"stadiumJersey_color", call.player.jerseyColor}};
  for (const auto& [key, end] : call.player.timed) times.add(key, world.secondsTo(end));
  return ok(times);
}

}  // namespace standin
