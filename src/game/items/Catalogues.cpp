// The fixed data of the items.
#include <algorithm>

#include "Api.h"
#include "core/Delegate.h"

namespace {

constexpr const char* bombPicture = "game/bombSuperPower.png";

FGameItemInfo createGameItem(match::Item power, std::string title, std::string image, Rect frame) {
  return {.image = std::move(image), .key = match::itemName(power), .title = std::move(title), .frame = frame};
}

FGameItemInfo createStoreItem(std::string key, std::string title, std::string description, std::string image, std::string smallImage) {
  return {.image = std::move(image),
          .smallImage = std::move(smallImage),
          .key = std::move(key),
          .title = std::move(title),
          .description = std::move(description)};
}

FGameItemInfo powerFromSheet(match::Item power, std::string title, int column, int row) {
  return createGameItem(power, std::move(title), "game/items.png", {80.f * float(column), 80.f * float(row), 80, 80});
}

FGameItemInfo packOfTen(match::Item power, std::string description) {
  const std::string key = match::itemName(power);
  const std::string picture = power == match::Item::ExplodeBall ? bombPicture : "page/store/" + key + ".png";
  return createStoreItem(key + "10", getGameItemByName(key).title, std::move(description), picture, "");
}

std::string extraPowerDescription() {
  return stringReplace(tr("Use 4 super powers for 24 hours"), " 4", " " + std::to_string(delegate()->superPowerSlots + 1LL));
}

std::vector<FGameItemInfo> entriesOf(std::initializer_list<match::Item> powers) {
  std::vector<FGameItemInfo> entries;
  for (match::Item power : powers) entries.push_back(getGameItemByName(match::itemName(power)));
  return entries;
}

}  // namespace

std::vector<FGameItemInfo>& gameItems() {
  using enum match::Item;
  static std::vector<FGameItemInfo> items{
      createGameItem(ExplodeBall, tr("Bomb Ball"), bombPicture, {0, 0, 80, 80}),
      powerFromSheet(PlayerUp, tr("Giant Player"), 3, 0),
      powerFromSheet(Freeze, tr("Freeze"), 0, 0),
      powerFromSheet(MoveReverse, tr("Move Reverse"), 2, 0),
      powerFromSheet(GoalSmall, tr("Small Goal"), 1, 0),
      powerFromSheet(Powershot, tr("Power Shot"), 0, 1),
      powerFromSheet(GoalLarge, tr("Large Goal"), 1, 1),
      powerFromSheet(Invisibility, tr("Invisibility"), 3, 1),
      powerFromSheet(BallFreeze, tr("Freeze Ball"), 4, 0),
      powerFromSheet(Clone, tr("Clone Goalie"), 2, 1),
      powerFromSheet(PlusTime, tr("Extra Time"), 4, 1),
  };
  return items;
}

std::vector<FGameItemInfo>& purchasableStoreGameItems() {
  using enum match::Item;
  static std::vector<FGameItemInfo> items{
      packOfTen(ExplodeBall, tr("Turns the ball into a bomb, and the moment opponent touches the ball, gets fainted!")),
      packOfTen(Powershot, tr("Gives ability of fire to the ball and increase the ball velocity.")),
      packOfTen(Freeze, tr("Freezes your rival and blocks your rivals motion.")),
      packOfTen(GoalLarge, tr("Makes your rivals goal bigger and increase your chance to score.")),
      packOfTen(MoveReverse, tr("Makes the buttons direction work reverse and complicate your rivals movement.")),
      packOfTen(GoalSmall, tr("Makes your goal smaller and decreases your rival's chance to score.")),
      packOfTen(PlayerUp, tr("Grows up your player and gives you advantage of being bigger and stronger.")),
      packOfTen(Invisibility, tr("Makes your player invisible to other player.")),
      packOfTen(BallFreeze, tr("Freezes the ball in the air.")),
      packOfTen(Clone, tr("Creates a clone of your player and it defends your goal.")),
      packOfTen(PlusTime, tr("Adds an additional 30 seconds to the game.")),
  };
  return items;
}

std::vector<FGameItemInfo>& boosterItems() {
  static std::vector<FGameItemInfo> items{
      createStoreItem("x2_gold", tr("2x Gold"), tr("Earn double gold for 24 hours"), "page/store/2xGold.png", "page/store/2xGoldSmall.png"),
      createStoreItem("x2_supporter", tr("2x Fans"), tr("Earn double fans for 24 hours"), "page/store/2xFans.png",
                      "page/store/2xFansSmall.png"),
      createStoreItem("x2_point", tr("2x Points"), tr("Double season points for 24 hours"), "page/store/2xPoints.png",
                      "page/store/2xPointsSmall.png"),
      createStoreItem("combined_ticket", tr("Free Entry"), tr("Free entry to all rooms for 24 hours"), "page/store/2xEntry.png",
                      "page/store/2xEntrySmall.png"),
      createStoreItem("extra_power", tr("Extra Power"), extraPowerDescription(), "page/store/2xExtraPower.png",
                      "page/store/2xExtraPowerSmall.png"),
  };
  return items;
}

std::vector<FGameItemInfo>& stadiumStoreItems() {
  static std::vector<FGameItemInfo> items{
      createStoreItem("stadiumDrum", tr("Drummer"), tr("Adds fans with drums to stadium viewers (7 days)."), "page/store/stadiumDrum.png",
                      "page/store/ssDrum.png"),
      // The server spells it so.
      createStoreItem("stadiumTourch", tr("Torch"), tr("Adds fans with torches to stadium viewers (7 days)."),
                      "page/store/stadiumTourch.png", "page/store/ssTorch.png"),
      createStoreItem("stadiumFlag", tr("Flag"), tr("Adds fans with flags to stadium viewers (7 days)."), "page/store/stadiumFlag.png",
                      "page/store/ssFlag.png"),
      createStoreItem("stadiumBanner", tr("Banner"), tr("Adds fans with banners to stadium viewers (7 days)."),
                      "page/store/stadiumBanner.png", ""),
      createStoreItem("stadiumNameTag", tr("Name Banner"), tr("Letters of your username will be added as banners to the stadium (7 days)."),
                      "page/store/stadiumName.png", "page/store/ssNameTag.png"),
      createStoreItem("stadiumJersey", tr("Jersey"), tr("Your fans will wear jerseys your own choice of color (7 days)."),
                      "page/store/stadiumColor.png", "page/store/ssJersey.png"),
      createStoreItem("stadiumBundle", tr("Full Stadium"), tr("Get all stadium items (7 days)."), "page/store/stadiumBundle.png",
                      "page/store/ssBundle.png"),
  };
  return items;
}

std::vector<FGameItemInfo>& diamondAttackItems() {
  using enum match::Item;
  static auto items = entriesOf({PlayerUp, Freeze, MoveReverse, Powershot, GoalLarge, Invisibility, Clone});
  return items;
}

std::vector<FGameItemInfo>& diamondDefenceItems() {
  using enum match::Item;
  static auto items = entriesOf({PlayerUp, GoalSmall, BallFreeze, Clone, PlusTime});
  return items;
}

FGameItemInfo getGameItemByName(std::string_view key) {
  const auto found = std::ranges::find(gameItems(), key, &FGameItemInfo::key);
  return found == gameItems().end() ? FGameItemInfo{} : *found;
}

std::vector<std::string> keysOf(const std::vector<match::Item>& powers) {
  std::vector<std::string> keys;
  for (match::Item power : powers) keys.emplace_back(match::itemName(power));
  return keys;
}
