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

using RoomPowers = std::initializer_list<std::pair<RoomFeature, match::Item>>;
constexpr RoomPowers powersOfRooms{{RoomFeature::bombBall, match::Item::ExplodeBall},
                                   {RoomFeature::fireball, match::Item::Powershot},
                                   {RoomFeature::refereeEndsAnyTime, match::Item::PlusTime},
                                   {RoomFeature::smallGoals, match::Item::GoalSmall},
                                   {RoomFeature::bigPlayers, match::Item::PlayerUp}};
constexpr RoomPowers powersOfOpponents{{RoomFeature::opponentFireball, match::Item::Powershot},
                                       {RoomFeature::opponentInvisible, match::Item::Invisibility},
                                       {RoomFeature::opponentBig, match::Item::PlayerUp}};

bool isAmong(RoomPowers powers, match::Item power, const std::set<RoomFeature>& rules) {
  return std::ranges::any_of(powers, [&](const auto& given) { return given.second == power && rules.contains(given.first); });
}

Stored<int> rememberedCount() { return Stored<int>(Of::Account, "selectedItemsTotal"); }
Stored<std::string> rememberedPower(int i) { return Stored<std::string>(Of::Account, sformat("selectedItems%i", i)); }

bool isCustomBotMatch() { return delegate()->match.cupMatch && ZebCupManager::getInstance()->customMatch; }

bool isPowerBarred(const std::string& key) {
  const MatchSetup& setup = delegate()->match;
  const match::Item power = match::itemFromName(key);
  if (setup.playerRoomMatch && !PlayerRooms::getInstance()->powerAllowed(key)) return true;
  if (isCustomBotMatch() && !match::powerAllowed(ZebCupManager::getInstance()->customRules, power)) return true;
  return givenByRoom(power, setup.roomFeatures);
}

bool hasExtraSlot() {
  if (delegate()->extraPowerDisabled) return false;
  if (std::ranges::count(outfitsWithExtraSlot, UserSettings::getInstance()->getKombin())) return true;
  if (delegate()->offline) return Stored<bool>(Of::Account, "ExtraPowerActive");
  return SpecialProductManager::getInstance()->getX2TimeLeft(Booster::extraPower) > 0;
}

}  // namespace

bool givenByRoom(match::Item power, const std::set<RoomFeature>& rules) { return isAmong(powersOfRooms, power, rules); }

bool givenToOpponent(match::Item power, const std::set<RoomFeature>& rules) {
  return givenByRoom(power, rules) || isAmong(powersOfOpponents, power, rules);
}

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
