// The fixed data of the items.
#include <algorithm>

#include "Api.h"
#include "core/Delegate.h"

namespace {

constexpr const char* bombPicture = "game/bombSuperPower.png";

FGameItemInfo createGameItem(std::string key, std::string title, std::string image, Rect frame) {
  return {.image = std::move(image), .key = std::move(key), .title = std::move(title), .frame = frame};
}

FGameItemInfo createStoreItem(std::string key, std::string title, std::string description, std::string image, std::string smallImage) {
  return {.image = std::move(image),
          .smallImage = std::move(smallImage),
          .key = std::move(key),
          .title = std::move(title),
          .description = std::move(description)};
}

FGameItemInfo powerFromSheet(std::string key, std::string title, int column, int row) {
  return createGameItem(std::move(key), std::move(title), "game/items.png", {80.f * float(column), 80.f * float(row), 80, 80});
}

FGameItemInfo packOfTen(const std::string& power, std::string description) {
  const std::string picture = power == "explodeBall" ? bombPicture : "page/store/" + power + ".png";
  return createStoreItem(power + "10", getGameItemByName(power).title, std::move(description), picture, "");
}

std::string extraPowerDescription() {
  return stringReplace(tr("Use 4 super powers for 24 hours"), " 4", " " + std::to_string(delegate()->superPowerSlots + 1LL));
}

std::vector<FGameItemInfo> powersNamed(std::initializer_list<std::string_view> keys) {
  std::vector<FGameItemInfo> powers;
  for (auto key : keys) powers.push_back(getGameItemByName(key));
  return powers;
}

}  // namespace

std::vector<FGameItemInfo>& gameItems() {
  static std::vector<FGameItemInfo> items{
      createGameItem("explodeBall", tr("Bomb Ball"), bombPicture, {0, 0, 80, 80}),
      powerFromSheet("playerup", tr("Giant Player"), 3, 0),
      powerFromSheet("freeze", tr("Freeze"), 0, 0),
      powerFromSheet("movereverse", tr("Move Reverse"), 2, 0),
      powerFromSheet("goalsmall", tr("Small Goal"), 1, 0),
      powerFromSheet("powershot", tr("Power Shot"), 0, 1),
      powerFromSheet("goallarge", tr("Large Goal"), 1, 1),
      powerFromSheet("invisibility", tr("Invisibility"), 3, 1),
      powerFromSheet("ballfreeze", tr("Freeze Ball"), 4, 0),
      powerFromSheet("clone", tr("Clone Goalie"), 2, 1),
      powerFromSheet("plustime", tr("Extra Time"), 4, 1),
  };
  return items;
}

std::vector<FGameItemInfo>& purchasableStoreGameItems() {
  static std::vector<FGameItemInfo> items{
      packOfTen("explodeBall", tr("Turns the ball into a bomb, and the moment opponent touches the ball, gets fainted!")),
      packOfTen("powershot", tr("Gives ability of fire to the ball and increase the ball velocity.")),
      packOfTen("freeze", tr("Freezes your rival and blocks your rivals motion.")),
      packOfTen("goallarge", tr("Makes your rivals goal bigger and increase your chance to score.")),
      packOfTen("movereverse", tr("Makes the buttons direction work reverse and complicate your rivals movement.")),
      packOfTen("goalsmall", tr("Makes your goal smaller and decreases your rival's chance to score.")),
      packOfTen("playerup", tr("Grows up your player and gives you advantage of being bigger and stronger.")),
      packOfTen("invisibility", tr("Makes your player invisible to other player.")),
      packOfTen("ballfreeze", tr("Freezes the ball in the air.")),
      packOfTen("clone", tr("Creates a clone of your player and it defends your goal.")),
      packOfTen("plustime", tr("Adds an additional 30 seconds to the game.")),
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
  static auto items = powersNamed({"playerup", "freeze", "movereverse", "powershot", "goallarge", "invisibility", "clone"});
  return items;
}

std::vector<FGameItemInfo>& diamondDefenceItems() {
  static auto items = powersNamed({"playerup", "goalsmall", "ballfreeze", "clone", "plustime"});
  return items;
}

FGameItemInfo getGameItemByName(std::string_view key) {
  const auto found = std::ranges::find(gameItems(), key, &FGameItemInfo::key);
  return found == gameItems().end() ? FGameItemInfo{} : *found;
}
