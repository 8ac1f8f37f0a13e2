#include "core/OfflineProfile.h"

#include <algorithm>

#include "core/Ask.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "core/FPlayerStyle.h"
#include "core/GameManager.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "game/skills/Api.h"
#include "net/SocketTCP.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"

namespace {

struct Part {
  const char *requested, *stored, *name;  // its key in a request and in the profile, and what the store calls it
};
constexpr Part outfitParts[] = {{"headId", "headid", "head"},          {"yakaId", "yakaid", "forma"},
                                {"kramponId", "kramponid", "krampon"}, {"sapkaId", "sapkaid", "sapka"},
                                {"gozlukId", "gozlukid", "gozluk"},    {"kuyrukId", "kuyrukid", "kuyruk"},
                                {"kombinId", "kombinid", "kombin"}};
constexpr const char* skillNames[] = {"move", "jump", "kick", "scale"};
constexpr int topLevel = 10;
constexpr int startingGold = 100000;
constexpr int offlineDiamonds = 10000;
constexpr const char* specialItems[] = {"x2_gold",       "x2_supporter", "x2_point",      "combined_ticket", "extra_power",  "stadiumDrum",
                                        "stadiumTourch", "stadiumFlag",  "stadiumBanner", "stadiumNameTag",  "stadiumJersey"};
constexpr int tenYears = 315360000;  // seconds

Stored<int> addedGold() { return Stored<int>("offline/wonGold", 0, Key::Scrambled); }
Stored<std::string> savedProfile() { return Stored<std::string>("offline/profile"); }

Body copyOf(const Json& object, std::string_view without = "") {
  Body copy = Body::literal("{}");
  for (auto& key : object.keys())
    if (key != without) copy.add(key, Body::literal(object.object(key).dump()));
  return copy;
}

// An object with one member for each name, in the same order.
template <class Names, class Value>
Body each(const Names& names, Value value) {
  Body body = Body::literal("{}");
  size_t i = 0;
  for (const auto& name : names) body.add(name, value(i++));
  return body;
}

}  // namespace

OfflineProfile* OfflineProfile::getInstance() {
  static auto* profile = new OfflineProfile;
  return profile;
}

void OfflineProfile::enter(std::function<void()> done) {
  delegate()->mainSocket->killSocket();
  delegate()->offline = true;
  putAccountAside();
  delegate()->fetchConfigFromServer();
  QXAssetManager::getInstance()->fetchStoreData();
  SpecialProductManager::getInstance()->getSpecialProductData(true);
  GameManager::fetchProfileData(app, [done] { PlayerSkillManager::getInstance()->fetchData(done); });
}

void OfflineProfile::leave() {
  if (!delegate()->offline.exchange(false)) return;
  delegate()->mainSocket->killSocket();
  putAccountAside();
}

void OfflineProfile::load() {
  defaults_ = Json::parse(engine::readFile("offline.json"));
  Json saved = Json::parse(savedProfile().get());
  username_ = saved.text("username");
  jerseyColor_ = saved.number("jerseyColor", 1);
  for (size_t i = 0; i < skillLevels_.size(); ++i) {
    int first = defaults_.number(std::string("config.skillLevels.") + skillNames[i], 1);
    skillLevels_[i] = saved.number(std::string("skills.") + skillNames[i], std::clamp(first, 1, topLevel));
  }
  for (size_t i = 0; i < outfit_.size(); ++i) outfit_[i] = saved.number(std::string("preferences.") + outfitParts[i].stored);
}

void OfflineProfile::save() const {
  Body profile;
  profile.add("username", username_).add("jerseyColor", jerseyColor_);
  profile.add("skills", each(skillNames, [this](size_t i) { return skillLevels_[i]; })).add("preferences", preferences());
  savedProfile() = profile.text();
}

std::string OfflineProfile::username() const { return username_.empty() ? tr("Player") : username_; }

void OfflineProfile::setUsername(const std::string& name) {
  username_ = name;
  save();
}

void OfflineProfile::addGold(int amount) {
  StoreTogether both;
  addedGold() = addedGold() + amount;
  UserSettings::getInstance()->setGold(UserSettings::getInstance()->getGold() + amount);
}

// The player owns an item if its entry is a text.
bool OfflineProfile::owns(const std::string& part, int id) const { return defaults_.isText("store." + part + "." + std::to_string(id)); }

// ---- Answers

bool OfflineProfile::answer(SocketTCP& socket, int command, std::string_view body) {
  Json request = Json::parse(body);
  auto reply = [&](std::string text) {
    engine::post(
        [&socket, lives = engine::Alive::Token(socket.alive), command, bytes = std::vector<char>(text.begin(), text.end())]() mutable {
          if (lives) socket.readInTCP(command, JsonPayload, &bytes);
        });
    return true;
  };
  auto ok = [&](const std::string& result) { return reply(R"({"status":"ok","result":)" + result + "}"); };
  auto error = [&](const std::string& message) { return reply(Body{{"status", "error"}, {"error", message}}.text()); };
  switch (command) {
    case command::configuration:
      return ok(config());
    case command::catalogue:
      return ok(copyOf(defaults_.object("store")).text());
    case command::specialProduct:
      return ok(specialProduct(request));
    case command::profile:
      return ok(profile());
    case command::saveOutfit:
      saveOutfit(request);
      return false;
    case command::specialItemTimes:
      return ok(specialTimes());
    case command::ownedItems:
      return ok(purchases());
    case command::powerUps:
      return ok(powerups());
    case command::skills:
      return ok(skills());
    case command::buyItem:
    case command::buyPowerUp:
      return error(tr("You already have this item."));
    case command::skipSkillLevel:
    case command::startSkillUpgrade:
    case command::upgradeSkill:
      return error("cannot be upgraded");
    case command::setSkillLevel: {
      std::string level = setSkillLevel(request);
      return level.empty() ? error("unknown skill") : ok(level);
    }
  }
  return false;
}

std::string OfflineProfile::config() const {
  Body features = copyOf(defaults_.object("config.features"), "skills").add("skills", true);
  return copyOf(defaults_.object("config"), "features").add("features", features).text();
}

std::string OfflineProfile::profile() const {
  const Body stats = each(std::array{"points", "rank", "win", "lose", "draw", "average"}, [](size_t) { return 0; });
  const Body user{{"id", ""},
                  {"username", username()},
                  {"country", UserSettings::getInstance()->getCountry()},
                  {"gold", to_string(startingGold + addedGold())},
                  {"diamond", to_string(offlineDiamonds)},
                  {"supporters", "0"},
                  {"specialBundle", 0},
                  {"lastmatches", ""}};
  auto level = [this](size_t i) { return Body{{"level", skillLevels_[i]}}; };
  return Body{{"stats", stats}, {"user", user}, {"preferences", preferences()}, {"skill", each(skillNames, level)}}.text();
}

Body OfflineProfile::preferences() const {
  Body outfit;
  for (size_t i = 0; i < outfit_.size(); ++i) outfit.add(outfitParts[i].stored, outfit_[i]);
  return outfit;
}

std::string OfflineProfile::skills() const {
  Body free = each(std::array{"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"}, [](size_t) { return Body{{"price", 0}}; });
  auto skill = [this](size_t i) {
    return Body{{"levelUp", false}, {"level", skillLevels_[i]}, {"maxLevel", topLevel}, {"skipDiamond", 0}, {"remainingTime", 0}};
  };
  return Body{{"watchVideo", false}, {"userCharData", each(skillNames, skill)}, {"config", each(skillNames, [&](size_t) { return free; })}}
      .text();
}

std::string OfflineProfile::purchases() const {
  std::vector<Body> all;
  for (const Part& part : outfitParts) {
    std::vector<int> ids;
    for (auto& id : defaults_.object(std::string("store.") + part.name).keys()) ids.push_back(std::atoi(id.c_str()));
    all.push_back(Body{{"object", part.name}, {"purchase", ids}});
  }
  return Body{{"purchases", all}, {"watched_video_products", std::vector<int>()}}.text();
}

std::string OfflineProfile::specialTimes() const {
  return each(specialItems, [](size_t) { return tenYears; })
      .add("permanent", each(specialItems, [](size_t) { return true; }))
      .add("stadiumJersey_color", jerseyColor_)
      .text();
}

std::string OfflineProfile::powerups() const {
  std::vector<std::string> names;
  for (const Json& name : defaults_.array("powerups")) names.push_back(name.text(""));
  return each(names, [](size_t) { return 99; }).text();
}

std::string OfflineProfile::specialProduct(const Json& request) {
  if (!request.text("productID").empty()) {
    if (request.isInteger("color")) {
      jerseyColor_ = request.number("color", jerseyColor_);
      save();
    }
    return Body{{"purchase", Body{{"diamond", offlineDiamonds}}}}.text();
  }
  std::vector<Body> products;
  for (size_t i = 0; i < defaults_.array("products").size(); ++i) products.push_back(Body{{"id", int(i) + 1}, {"diamond", 0}});
  return Body{{"products", products}}.text();
}

std::string OfflineProfile::setSkillLevel(const Json& request) {
  size_t skill = size_t(std::ranges::find(skillNames, request.text("skill")) - skillNames);
  if (skill == std::size(skillNames) || !request.isInteger("level")) return "";
  const int level = std::clamp(request.number("level"), 1, topLevel);
  skillLevels_[skill] = level;
  save();
  return Body{{"level", level}, {"maxLevel", topLevel}}.text();
}

void OfflineProfile::saveOutfit(const Json& request) {
  for (size_t i = 0; i < outfit_.size(); ++i) {
    const Part& part = outfitParts[i];
    int id = request.number(part.requested, -1);
    if (!request.isInteger(part.requested)) continue;
    if (id < 1 || (part.name == std::string("gozluk") && id == noGlasses))
      outfit_[i] = 0;
    else if (owns(part.name, id))
      outfit_[i] = id;
  }
  save();
}
