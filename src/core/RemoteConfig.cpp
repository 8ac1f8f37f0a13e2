// What the server sets of the game, and its defaults.
#include <algorithm>
#include <cmath>

#include "Ask.h"
#include "Delegate.h"
#include "GameManager.h"
#include "Stored.h"
#include "UserSettings.h"
#include "engine/Clock.h"
#include "store/Api.h"
#include "teams/Api.h"

const std::map<std::string, int, std::less<>>& Delegate::defaultNumbers() {
  static const std::map<std::string, int, std::less<>> numbers{{"pauseWaitTime", 10},
                                                               {"mistakeFrequencyMaxFans", 700},
                                                               {"mistakeFrequencyMax", 100},
                                                               {"checkLatencyPacketCount", 20},
                                                               {"globalPacketLossLatency", 900},
                                                               {"facebookInvite", 1},
                                                               {"seasonFanLimitQX", 250},
                                                               {"itemInitialDiamondValue", 2},
                                                               {"showDiamondItemsRatio2", 25},
                                                               {"teamMaxGoalCount", 5},
                                                               {"videoExtraParam1", 2},
                                                               {"videoExtraParam2", 3},
                                                               {"clanMinUserPlayMatch", 5},
                                                               {"clanWarsChestPrice", 7500},
                                                               {"teamBeginMatchCount", 20},
                                                               {"stadiumSizeExtraWidth", 80},
                                                               {"stadiumSizeExtraHeight", 0},
                                                               {"bombMinTime", 3},
                                                               {"bombMaxTime", 9},
                                                               {"friendBetDelay", 300}};
  return numbers;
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

void Delegate::fetchConfigFromServer() {
  const bool starting = pageState == pages::Splash || pageState == pages::Register;
  if (!starting && configReceived) return;
  ask(app, 106, {}, [this](const Reply& reply) {
    if (reply.ok) takeConfig(reply.result);
  });
}

void Delegate::takeConfig(const Json& config) {
  configReceived = true;
  takeSwitches(config);
  takeLooks(config.object("backgrounds"));
  takeNumbers(config);
  takePackages(config);

  // A forced robot is for newcomers, and not more often than every six hours.
  const double minutes = std::floor(engine::epochSeconds() / 60);
  const Stored<double> last("lastForceFakePlayerTime", 0, Key::Scrambled);
  if (minutes - last > 360 && UserSettings::getInstance()->getSupporters() <= 499) forceFakePlayer = config.flag("forceFakePlayer");
}

void Delegate::takeSwitches(const Json& config) {
  auto taken = [&](const char* key, bool& value) {
    if (config.has(key)) value = config.flag(key);
  };
  auto turnedOn = [&](const char* key, bool& value) { value = value || config.flag(key); };  // never off again in this run

  taken("showBundleOfferAndroid", showBundleOffer);
  if (Json list = config.object("features"); list.isObject()) {
    features.clear();
    for (const auto& name : list.keys()) features[name] = list.flag(name);
  }
  taken("botMessages", botMessages);
  roomTabs.clear();
  const Json tabs = config.object("playerRoomTabs");
  for (const auto& name : tabs.keys()) roomTabs[name] = tabs.flag(name, true);
  roomInfoStartMatch = config.text("roomInfo.startMatch", roomInfoStartMatch);
  roomInfoSpecialRooms = config.text("roomInfo.specialRooms", roomInfoSpecialRooms);

  teamDisabled = !featureOn("team") || config.flag("clanDisabled");
  hideDailyMissions = !featureOn("missions") || config.flag("hideDailyMissions");
  taken("randomMatchmaking", randomMatchmaking);
  taken("EXTRA_POWER_DISABLED", extraPowerDisabled);
  turnedOn("teamMatchDisabled", teamMatchDisabled);
  turnedOn("hideLast5Matches", hideLast5Matches);
  turnedOn("hideDailyMissionNotification", hideDailyMissionNotification);
  turnedOn("disableVideoForDoubleGold", disableVideoForDoubleGold);
  if (config.has("hideFreeGoldAndroid")) hideFreeGold = true;
  if (config.flag("downloadBillboard")) GameManager::loadBannerTextureFromUrl();
  nativeAdsDisabled = config.flag("disableNativeANDROID");
  Stored<bool>("NATIVE_DISABLED") = nativeAdsDisabled;
}

void Delegate::takeLooks(const Json& looks) {
  menuSky = looks.text("menuSky", menuSky);
  menuGrass = looks.number("menuGrass", menuGrass);
  matchSky = looks.text("matchSky", matchSky);
  matchGrass = looks.number("matchGrass", matchGrass);
  matchBanner = looks.text("matchBanner", matchBanner);
  if (looks.has("matchTheme")) cupTheme = looks.text("matchTheme") == "cup2018";
  if (matchBanner == "billboard") GameManager::loadBannerTextureFromUrl();
}

void Delegate::takeNumbers(const Json& config) {
  constexpr const char* skills[] = {"move", "jump", "kick", "scale"};
  for (size_t i = 0; i < robotSkillLevels.size(); ++i)
    if (const int level = config.number(std::string("skillLevels.") + skills[i], -1); level != -1)
      robotSkillLevels[i] = std::clamp(level, 1, 10);
  superPowerSlots = config.number("NUMBER_OF_SUPER_POWERS", superPowerSlots);

  // Where these are left out they count as 0, but for those that others divide by.
  for (const char* name : {"pauseWaitTime", "globalPacketLossLatency", "checkLatencyPacketCount", "oneDiamondForGolds"})
    numbers[name] = config.number(name);
  for (const char* name : {"mistakeFrequencyMaxFans", "mistakeFrequencyMax"}) numbers[name] = std::max(1, config.number(name));
  for (const char* name : {"teamBeginMatchCount", "itemInitialDiamondValue", "showDiamondItemsRatio2", "clanMinUserPlayMatch",
                           "clanWarsChestPrice", "seasonFanLimitQX"})
    if (config.has(name)) numbers[name] = config.number(name);
  constexpr std::pair<const char*, const char*> together[] = {
      {"bombMinTime", "bombMaxTime"}, {"stadiumSizeExtraWidth", "stadiumSizeExtraHeight"}, {"videoExtraParam1", "videoExtraParam2"}};
  for (auto [first, second] : together) {
    if (!config.has(first)) continue;
    numbers[first] = config.number(first);
    numbers[second] = config.number(second);
  }
  if (config.has("friendBetDelay"))
    numbers["friendBetDelay"] = config.flag("friendBetDelay") ? std::max(0, config.number("friendBetDelaySeconds")) : 0;
  if (config.has("facebookInvite") && !config.flag("facebookInvite")) numbers["facebookInvite"] = 0;

  auto& teams = *TeamManager::getInstance();
  const std::pair<const char*, int*> teamNumbers[] = {{"clanGiftPercent", &teams.giftPercent},
                                                      {"clanBagOpenUserCount", &teams.bagOpenUserCount},
                                                      {"clanListViewUserCount", &teams.listViewUserCount},
                                                      {"clanCreateDiamond", &teams.createDiamond},
                                                      {"clanCreateMinSupporters", &teams.createMinSupporters},
                                                      {"clanMemberCountMax", &teams.memberCountMax},
                                                      {"maxDelayForServerRequest", &teams.maxDelayForServerRequest}};
  for (auto [name, value] : teamNumbers) *value = config.number(name, *value);
}

void Delegate::takePackages(const Json& config) {
  auto& shop = *IAPManager::getInstance();
  for (int i = 0; i < 4; ++i) {
    const Json package = config.object(sformat("goldPackages.%d", i + 1));
    shop.setGoldPacketData(i, package.number("gold"), package.number("diamond"));
  }
  for (int i = 0; i < 6; ++i) shop.setDiamondPacketData(i, config.number("diamondPackages." + IAPManager::getDiamondPacketId(i, 0)));
}
