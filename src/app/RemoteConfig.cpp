// What the server may configure, and the defaults.
#include <algorithm>
#include <climits>
#include <utility>

#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "net/ServerSettings.h"
#include "store/money/Api.h"
#include "teams/service/Api.h"

namespace {

enum class LeftOut { stays, zero };

struct ConfigNumber {
  const char* name;
  int usual;  // until a reply brings another
  int least = 0, most = INT_MAX;
  LeftOut leftOut = LeftOut::stays;  // what it becomes where a reply leaves it out
  const char* comesWith = "";        // it counts only in a reply that has this one, too
};

constexpr ConfigNumber configNumbers[] = {
    {.name = "pauseWaitTime", .usual = 10, .most = 3600, .leftOut = LeftOut::zero},
    {.name = "mistakeFrequencyMaxFans", .usual = 700, .least = 1},  // something is divided by it
    {.name = "mistakeFrequencyMax", .usual = 100},
    {.name = "checkLatencyPacketCount", .usual = 20, .most = 1000, .leftOut = LeftOut::zero},  // `LatencyWindow` keeps at least as many
    {.name = "globalPacketLossLatency", .usual = 900, .most = 10'000, .leftOut = LeftOut::zero},
    {.name = "seasonFanLimitQX", .usual = 250},
    {.name = "itemInitialDiamondValue", .usual = 2, .most = 1'000'000},
    {.name = "showDiamondItemsRatio2", .usual = 25},
    {.name = "teamMaxGoalCount", .usual = 5},
    {.name = "videoExtraParam1", .usual = 2},
    {.name = "videoExtraParam2", .usual = 3, .leftOut = LeftOut::zero, .comesWith = "videoExtraParam1"},
    {.name = "clanMinUserPlayMatch", .usual = 5},
    {.name = "clanWarsChestPrice", .usual = 7500},
    {.name = "teamBeginMatchCount", .usual = 20},
    {.name = "stadiumSizeExtraWidth", .usual = 80, .most = 1000},
    {.name = "stadiumSizeExtraHeight", .usual = 0, .most = 1000, .leftOut = LeftOut::zero, .comesWith = "stadiumSizeExtraWidth"},
    {.name = "bombMinTime", .usual = 3},
    {.name = "bombMaxTime", .usual = 9, .least = 1, .leftOut = LeftOut::zero, .comesWith = "bombMinTime"},
    {.name = "oneDiamondForGolds", .usual = 0, .leftOut = LeftOut::zero},
};

}  // namespace

std::map<std::string, int, std::less<>> RemoteConfig::defaultNumbers() {
  std::map<std::string, int, std::less<>> usual{{"friendBetDelay", 300}, {"facebookInvite", 1}};  // a reply has these as switches
  for (const ConfigNumber& number : configNumbers) usual.emplace(number.name, number.usual);
  return usual;
}

bool Delegate::featureOn(std::string_view name) const {
  auto found = features.find(name);
  return found == features.end() || found->second;
}

bool Delegate::roomTabOn(std::string_view name) const {
  auto found = roomTabs.find(name);
  return found == roomTabs.end() || found->second;
}

int Delegate::number(std::string_view name) const {
  auto found = numbers.find(name);
  return found == numbers.end() ? 0 : found->second;
}

std::string Delegate::roomInfoText(const std::string& serverText, const std::string& fallback) const {
  return serverText.empty() ? tr(fallback) : stringReplace(serverText, "\\n", "\n");
}

namespace {

void takeSwitches(Delegate& d, const Json& config) {
  auto taken = [&](const char* key, bool& value) {
    if (config.has(key)) value = config.flag(key);
  };
  auto turnedOn = [&](const char* key, bool& value) { value = value || config.flag(key); };  // never off again in this run

  if (Json list = config.object("features"); list.isObject()) {
    d.features.clear();
    for (const auto& name : list.keys()) d.features[name] = list.flag(name);
  }
  d.roomTabs.clear();
  const Json tabs = config.object("playerRoomTabs");
  for (const auto& name : tabs.keys()) d.roomTabs[name] = tabs.flag(name, true);
  d.roomInfoStartMatch = config.text("roomInfo.startMatch", d.roomInfoStartMatch);
  d.roomInfoSpecialRooms = config.text("roomInfo.specialRooms", d.roomInfoSpecialRooms);

  taken("showBundleOfferAndroid", d.showBundleOffer);
  taken("botMessages", d.botMessages);
  taken("randomMatchmaking", d.randomMatchmaking);
  taken("EXTRA_POWER_DISABLED", d.extraPowerDisabled);
  turnedOn("teamMatchDisabled", d.teamMatchDisabled);
  turnedOn("hideLast5Matches", d.hideLast5Matches);
  turnedOn("hideDailyMissionNotification", d.hideDailyMissionNotification);
  turnedOn("disableVideoForDoubleGold", d.disableVideoForDoubleGold);
  d.teamDisabled = !d.featureOn("team") || config.flag("clanDisabled");
  d.hideDailyMissions = !d.featureOn("missions") || config.flag("hideDailyMissions");
  if (config.has("hideFreeGoldAndroid")) d.hideFreeGold = true;
  if (config.flag("downloadBillboard")) GameManager::loadBannerTextureFromUrl();
  d.nativeAdsDisabled = config.flag("disableNativeANDROID");
  Stored<bool>("NATIVE_DISABLED") = d.nativeAdsDisabled;
}

void takeLooks(Delegate& d, const Json& looks) {
  d.menuSky = looks.text("menuSky", d.menuSky);
  d.menuGrass = looks.number("menuGrass", d.menuGrass);
  d.matchSky = looks.text("matchSky", d.matchSky);
  d.matchGrass = looks.number("matchGrass", d.matchGrass);
  d.matchBanner = looks.text("matchBanner", d.matchBanner);
  constexpr const char* cup = "cup2018";
  d.cupTheme = looks.text("matchTheme", d.cupTheme ? cup : "") == cup;
  if (d.matchBanner == "billboard") GameManager::loadBannerTextureFromUrl();
}

void takeNumbers(Delegate& d, const Json& config) {
  constexpr const char* skills[] = {"move", "jump", "kick", "scale"};
  for (size_t i = 0; i < d.robotSkillLevels.size(); ++i) {
    int& level = d.robotSkillLevels[i];
    level = std::clamp(config.number(std::string("skillLevels.") + skills[i], level), 1, 10);
  }
  d.superPowerSlots = config.number("NUMBER_OF_SUPER_POWERS", d.superPowerSlots);

  for (const ConfigNumber& number : configNumbers) {
    if (!config.has(number.comesWith)) continue;
    int& value = d.numbers[number.name];
    value = std::clamp(config.number(number.name, number.leftOut == LeftOut::zero ? 0 : value), number.least, number.most);
  }
  if (config.has("friendBetDelay"))
    d.numbers["friendBetDelay"] = config.flag("friendBetDelay") ? std::max(0, config.number("friendBetDelaySeconds")) : 0;
  if (config.has("facebookInvite") && !config.flag("facebookInvite")) d.numbers["facebookInvite"] = 0;
}

void takeTeamNumbers(const Json& config) {
  auto& teams = *TeamManager::getInstance();
  const std::pair<const char*, int*> numbers[] = {{"clanGiftPercent", &teams.clanGiftPercent},
                                                  {"clanBagOpenUserCount", &teams.clanBagOpenUserCount},
                                                  {"clanListViewUserCount", &teams.clanListViewUserCount},
                                                  {"clanCreateDiamond", &teams.clanCreateDiamond},
                                                  {"clanCreateMinSupporters", &teams.clanCreateMinSupporters},
                                                  {"clanMemberCountMax", &teams.clanMemberCountMax},
                                                  {"maxDelayForServerRequest", &teams.maxDelayForServerRequest}};
  for (auto [name, value] : numbers) *value = config.number(name, *value);
}

void takePackages(const Json& config) {
  auto& shop = *IAPManager::getInstance();
  for (int i = 0; i < IAPManager::goldPackets; ++i) {
    const Json package = config.object(sformat("goldPackages.%d", i + 1));
    shop.setGoldPacketData(i, package.number("gold"), package.number("diamond"));
  }
  for (int i = 0; i < IAPManager::diamondPackets; ++i)
    shop.setDiamondPacketData(i, config.number("diamondPackages." + IAPManager::getDiamondPacketId(i, 0)));
}

// A forced robot is for newcomers, and not more often than every six hours.
void takeRobotSwitch(Delegate& d, const Json& config) {
  constexpr double pause = 6 * 60;  // minutes
  constexpr int newcomersFans = 499;
  const Stored<double> last(Of::Account, "lastForceFakePlayerTime", 0, Key::Scrambled);
  if (engine::minutesSince(last) > pause && UserSettings::getInstance()->getSupporters() <= newcomersFans)
    d.forceFakePlayer = config.flag("forceFakePlayer");
}

}  // namespace

void Delegate::fetchConfigFromServer() {
  const bool starting = pageState == pages::Splash || pageState == pages::Register;
  if (!starting && configReceived) return;
  auto take = [this](const Reply& reply) {
    configReceived = true;
    takeSwitches(*this, reply.result);
    takeLooks(*this, reply.result.object("backgrounds"));
    takeNumbers(*this, reply.result);
    takeTeamNumbers(reply.result);
    takePackages(reply.result);
    takeRobotSwitch(*this, reply.result);
  };
  static std::string server;  // the server whose configuration is in force; offline play counts as one
  const std::string now = offline ? "offline" : chosenServer();
  if (std::exchange(server, now) != now) {
    static_cast<RemoteConfig&>(*this) = {};
    nativeAdsDisabled = Stored<bool>("NATIVE_DISABLED");  // as a server last set it
    static_cast<TeamConfig&>(*TeamManager::getInstance()) = {};
    takePackages({});
  }
  static Alive asking;  // of the latest connection
  asking.renew();
  poll(asking, 0, command::configuration, {}, take, {.untilOk = true});
}
