#include <gtest/gtest.h>

#include "Monkey.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Files.h"
#include "game/items/Api.h"
#include "game/items/PopupSelectItems.h"
#include "game/items/PowerPick.h"
#include "game/online/OnlinePlay.h"
#include "rooms/cups/Api.h"
#include "rooms/hosted/Api.h"
#include "rooms/hosted/Commands.h"
#include "ui/popups/PopupManager.h"

namespace {

using Keys = std::vector<std::string>;

struct Picker : Visit {
  Picker() {
    server.answer(command::powerUps, [](const Json&) {
      return R"({"status":"ok","result":{"freeze":2,"playerup":150,"goalsmall":1,"powershot":7,"plustime":3}})";
    });
    server.answer(command::buyPowerUp, [](const Json&) { return R"({"status":"ok","result":{"gold":4700}})"; });
    for (FGameItemInfo& power : gameItems()) {
      power.goldPrice = power.key == "clone" ? 0 : 300;
      power.diamondPrice = power.key == "clone" ? 201 : 0;
    }
    picker->onContinue([this] { handedOver.push_back(picker->selectedItems); });
  }
  void openPicker() {
    picker->open();
    awaitPopup();
    ASSERT_TRUE(sees("Freeze"));
  }
  void tapAll(const Keys& names) {
    for (const std::string& name : names) tap(name);
  }

  PopupSelectItems* picker = (new PopupSelectItems)->setUp();
  std::vector<Keys> handedOver;
};

TEST_F(Picker, HandsOverInOrderAndRemembersThree) {
  UserSettings::getInstance()->setKombin(206);
  openPicker();
  EXPECT_TRUE(findText("150"));
  tapAll({"freeze", "playerup", "goalsmall", "powershot", "freeze", "freeze", "plustime"});
  EXPECT_FALSE(findText("150")) << "a tick has taken the place of the stock";
  EXPECT_TRUE(findText("more than 4 powers"));
  tapAll({"Okay", "Continue"});
  delegate()->match.roomFeatures = {RoomFeature::fireball};
  openPicker();
  tap("Continue");
  EXPECT_EQ(handedOver, (std::vector<Keys>{{"playerup", "goalsmall", "powershot", "freeze"}, {"playerup", "goalsmall"}}));
}

TEST_F(Picker, BuysWhatIsMissingOnce) {
  openPicker();
  tap("clone");
  EXPECT_TRUE(findText("enough diamond"));
  PopupManager::getInstance()->openStack().back()->close();
  EXPECT_EQ(server.times(command::buyPowerUp), 0);

  tap("movereverse");
  ASSERT_TRUE(sees("freeze"));
  EXPECT_TRUE(findText("4.700"));
  EXPECT_EQ(UserSettings::getInstance()->getDiamond(), 200) << "the answer does not name them";
  tapAll({"movereverse", "movereverse"});
  EXPECT_EQ(server.times(command::buyPowerUp), 1);

  server.refuse(command::buyPowerUp);
  tap("goallarge");
  ASSERT_TRUE(sees("freeze"));
  tapAll({"freeze", "playerup", "goallarge"});
  EXPECT_TRUE(findText("to select 4 Super Powers"));
  EXPECT_EQ(server.times(command::buyPowerUp), 2);

  ASSERT_TRUE(until([&] { return !handedOver.empty(); }, 15));
  EXPECT_EQ(handedOver[0], (Keys{"movereverse", "freeze", "playerup"}));
  EXPECT_TRUE(PopupManager::getInstance()->openStack().empty()) << "the alert goes with it";
}

TEST_F(Picker, SellsNothingAtAPriceThatItDoesNotShow) {
  int& price = std::ranges::find(gameItems(), "goallarge", &FGameItemInfo::key)->goldPrice;
  price = 0;  // the catalogue hasn't come
  openPicker();
  price = 300;
  tap("goallarge");
  dismiss("Prices are not known yet.");
  EXPECT_EQ(server.times(command::buyPowerUp), 0);
}

TEST_F(Picker, BooksAPurchaseThatIsAnsweredAfterItHasClosed) {
  openPicker();
  server.delay(command::buyPowerUp, 1);
  server.player().startWith({.gold = 4700});  // what the next profile will say
  tapAll({"movereverse", "Continue"});
  EXPECT_TRUE(comes([] { return UserSettings::getInstance()->getGold() == 4700; }));
  EXPECT_EQ(handedOver, std::vector<Keys>(1));
}

TEST_F(Picker, KeepsWhatItRemembersWhenTheStockNeverComes) {
  openPicker();
  tapAll({"freeze", "Continue"});
  server.mute(command::powerUps);
  picker->open();
  step(14 * 60);
  PopupManager::getInstance()->closeLastPopup();
  EXPECT_EQ(handedOver.size(), 1);
  step(90);
  EXPECT_EQ(handedOver, (std::vector<Keys>{{"freeze"}, {}}));
  EXPECT_EQ(rememberedPowers(), Keys{"freeze"});
}

TEST_F(Picker, ADragSlidesAndSwitchesNothing) {
  openPicker();
  Node* freeze = find("freeze");
  const Vec2 from = freeze->toScreen({});
  press(from);
  for (int i = 1; i <= 20; ++i) {
    drag(from - Vec2{float(i) * .03_h, 0});
    step();
  }
  drag(freeze);
  release();
  step(60);
  EXPECT_LT(freeze->toScreen({}).x, from.x - .1_h);
  tap("Continue");
  EXPECT_EQ(handedOver, std::vector<Keys>(1));
}

TEST_F(Picker, EachKindOfMatchHasItsSlotsAndBars) {
  MatchSetup& match = delegate()->match;
  auto slots = [] { return PowerRules::ofComingMatch().slots; };
  auto barred = [] { return PowerRules::ofComingMatch().barred; };
  Stored<bool>("ExtraPowerActive") = true;
  EXPECT_EQ(slots(), 3) << "online the server's word counts";
  UserSettings::getInstance()->setKombin(232);
  EXPECT_EQ(slots(), 4);
  delegate()->extraPowerDisabled = true;
  EXPECT_EQ(slots(), 3);
  match.teamLeagueMatch = true;
  EXPECT_EQ(slots(), 6);
  match.roomFeatures = {RoomFeature::bombBall, RoomFeature::refereeEndsAnyTime};
  EXPECT_EQ(barred(), (std::set<std::string>{"explodeBall", "plustime"}));

  match = {.cupMatch = true};
  auto& cups = *ZebCupManager::getInstance();
  cups.customMatch = true;
  cups.powerSlots = 1;
  cups.customRules.timed = false;
  cups.customRules.powers = uint16_t(~(1 << int(match::itemFromName("clone"))));
  EXPECT_EQ(slots(), 1);
  EXPECT_EQ(barred(), (std::set<std::string>{"clone", "plustime"}));
}

TEST_F(Picker, LeavesNoMarketOverTheKickOff) {
  const auto& popups = PopupManager::getInstance()->openStack();
  for (bool marketIsOpen : {true, false}) {
    UserSettings::getInstance()->setGold(0);
    openPicker();
    tap("goallarge");
    tap("Buy Gold");
    if (marketIsOpen) {
      tap("packet0");
      ASSERT_EQ(popups.size(), 3u);
    }
    picker->close();
    EXPECT_TRUE(popups.empty()) << marketIsOpen;
    step(20);
    EXPECT_TRUE(popups.empty()) << marketIsOpen;
  }
}

TEST_F(Picker, SurvivesAMonkey) {
  picker->destroy();
  letMonkeyLoose(*this, {.server = &server, .open = [] { (new PopupSelectItems)->setUp()->openAndForget(); }});
}

struct PickerOnline : OnlinePlay {
  PickerOnline() : OnlinePlay({.pictures = false}) {}
};

TEST_F(PickerOnline, APlayerRoomSetsItsSlotsAndPowers) {
  UserSettings::getInstance()->setKombin(232);
  server.player().powers = {{"freeze", 1}, {"playerup", 1}, {"goalsmall", 1}, {"powershot", 1}};
  const standin::Match& made = server.matches().make({.players = {server.player().id, server.player("bob").id}});
  const Body rules{{"timed", false}, {"powerSlots", 2}, {"powers", Keys{"freeze", "playerup", "goalsmall", "plustime"}}};
  server.push(command::roomMatchStarts, server.matches().whereIs(made).add("rules", rules).text());
  ASSERT_TRUE(arrivesOn(pages::Game));
  ASSERT_NO_FATAL_FAILURE(bobJoins());
  ASSERT_TRUE(sees("freeze"));
  EXPECT_FALSE(find("powershot"));
  EXPECT_FALSE(find("plustime")) << "there is no clock";
  for (const char* power : {"freeze", "playerup", "goalsmall"}) tap(power);
  dismiss("Sorry!");
  tap("Continue");
  EXPECT_EQ(game().stage.popupSelectItems->selectedItems, (Keys{"freeze", "playerup"}));
}

TEST_F(PickerOnline, ExtraPowerBringsASlot) {
  EXPECT_EQ(PowerRules::ofComingMatch().slots, 3);
  ASSERT_NO_FATAL_FAILURE(runBooster("extra_power", Booster::extraPower));
  EXPECT_EQ(PowerRules::ofComingMatch().slots, 4);
}

TEST(PowerLists, NoneForgetsAPower) {
  Play t;
  const Json offline = Json::parse(engine::readFile("offline.json"));
  Keys inStock;
  for (const Json& power : offline.array("powerups")) inStock.push_back(power.text(""));
  for (const std::string power : match::itemNames) {
    EXPECT_EQ(getGameItemByName(power).key, power);
    EXPECT_EQ(std::ranges::count(purchasableStoreGameItems(), power + "10", &FGameItemInfo::key), 1) << power;
    EXPECT_TRUE(offline.has("store.itemGoldOrDiamond." + power + "10")) << power;
    EXPECT_EQ(std::ranges::count(inStock, power), 1) << power;
  }
}

TEST(PickerOffline, HasEveryPowerAndSaysWhenTheSlotsHaveShrunk) {
  Play t;
  auto* picker = (new PopupSelectItems)->setUp();
  Stored<bool>("ExtraPowerActive") = false;
  delegate()->superPowerSlots = 1;
  PowerPick before({.slots = 2});
  before.switchOn("clone");
  before.switchOn("freeze");
  before.remember();
  picker->open();
  t.step(20);
  t.tap(t.findText("Okay"));
  t.step(10);
  EXPECT_TRUE(t.findText("99"));
  t.tap(t.findText("Continue"));
  EXPECT_EQ(picker->selectedItems, Keys{"clone"});
  EXPECT_EQ(boosterItems().back().description, "Use 2 super powers for 24 hours");
}

}  // namespace
