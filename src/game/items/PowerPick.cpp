#include "PowerPick.h"

#include <algorithm>

#include "Api.h"
#include "core/Delegate.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "match/Rules.h"
#include "rooms/cups/Api.h"
#include "rooms/hosted/Api.h"
#include "store/boosters/Api.h"

namespace {

constexpr int mostRemembered = 3;
constexpr int offlineStock = 99;
constexpr int teamLeagueSlots = 6;
constexpr std::array outfitsWithExtraSlot{206, 232};

// A room that has a power as its rule has no use for it.
constexpr std::pair<RoomFeature, std::string_view> powersOfRooms[] = {
    {RoomFeature::bombBall, "explodeBall"}, {RoomFeature::fireball, "powershot"},  {RoomFeature::refereeEndsAnyTime, "plustime"},
    {RoomFeature::smallGoals, "goalsmall"}, {RoomFeature::bigPlayers, "playerup"},
};

Stored<int> rememberedCount() { return Stored<int>(Of::Account, "selectedItemsTotal"); }
Stored<std::string> rememberedPower(int i) { return Stored<std::string>(Of::Account, sformat("selectedItems%i", i)); }

bool isCustomBotMatch() { return delegate()->match.cupMatch && ZebCupManager::getInstance()->customMatch; }

bool isPowerBarred(const std::string& key) {
  const MatchSetup& setup = delegate()->match;
  if (setup.playerRoomMatch && !PlayerRooms::getInstance()->powerAllowed(key)) return true;
  if (isCustomBotMatch()) {
    const match::Rules& rules = ZebCupManager::getInstance()->customRules;
    if (!match::powerAllowed(rules, match::itemFromName(key.c_str()))) return true;
    if (key == "plustime" && !rules.timed) return true;
  }
  return std::ranges::any_of(powersOfRooms, [&](const auto& room) { return room.second == key && setup.has(room.first); });
}

bool hasExtraSlot() {
  if (delegate()->extraPowerDisabled) return false;
  if (std::ranges::count(outfitsWithExtraSlot, UserSettings::getInstance()->getKombin())) return true;
  if (delegate()->offline) return Stored<bool>(Of::Account, "ExtraPowerActive");
  return SpecialProductManager::getInstance()->getX2TimeLeft(Booster::extraPower) > 0;
}

}  // namespace

PowerRules PowerRules::ofComingMatch() {
  const MatchSetup& setup = delegate()->match;
  PowerRules rules;
  for (const FGameItemInfo& power : gameItems())
    if (isPowerBarred(power.key)) rules.barred.insert(power.key);

  if (isCustomBotMatch()) {
    rules.slots = ZebCupManager::getInstance()->powerSlots;
  } else if (setup.playerRoomMatch) {
    rules.slots = PlayerRooms::getInstance()->powerSlots();
  } else if (setup.teamLeagueMatch) {
    rules.slots = teamLeagueSlots;
  } else {
    rules.storeHasMore = !hasExtraSlot();
    rules.slots = std::min(delegate()->superPowerSlots, int(gameItems().size())) + (rules.storeHasMore ? 0 : 1);
  }
  return rules;
}

void PowerPick::takeStock(const Json& stock) {
  for (const FGameItemInfo& power : gameItems()) stock_[power.key] = stock.number(power.key);
}

void PowerPick::fillStock() {
  for (const FGameItemInfo& power : gameItems()) stock_[power.key] = offlineStock;
}

int PowerPick::stock(const std::string& key) const { return stock_.contains(key) ? stock_.at(key) : 0; }

void PowerPick::bought(const std::string& key) {
  stock_[key] = 1;
  switchOn(key);
}

std::string PowerPick::whyNoMore() const {
  if (!rules_.storeHasMore) return tr("You cannot select more than %i powers.", rules_.slots);
  return stringReplace(tr("You need to get 'XX' from Store to select %i Super Powers.", rules_.slots + 1), "XX", tr("Extra Power"));
}

bool PowerPick::isOn(const std::string& key) const { return std::ranges::count(selected_, key) > 0; }

void PowerPick::remember() const {
  StoreTogether together;
  const int count = std::min(int(selected_.size()), mostRemembered);
  rememberedCount().set(count);
  for (int i = 0; i < count; ++i) rememberedPower(i).set(selected_[size_t(i)]);
}

std::vector<std::string> rememberedPowers() {
  std::vector<std::string> keys;
  for (int i = 0; i < std::min(rememberedCount().get(), mostRemembered); ++i) keys.push_back(rememberedPower(i));
  return keys;
}
