#include "Sounds.h"
#include "core/UserSettings.h"
#include "game/BareStage.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/items/Api.h"

namespace {

struct PowerMenu : testing::Test {
  void offer(std::vector<std::string> powers) {
    menu = t.centre->add<MenuInGameUseItem>();
    menu->onCanUse([this](const std::string&) { return allowed; });
    menu->onItemUsed([this](const std::string& power, int price) { fired += price ? to_string(price) + " " : power + " "; });
    menu->setSelected(std::move(powers));
    menu->reset();
  }
  void tap(const std::string& name) {
    t.wait(.2f);
    ASSERT_TRUE(t.find(name)) << name;
    t.tap(t.find(name));
  }

  BareStage t;
  MenuInGameUseItem* menu = nullptr;
  bool allowed = true;
  std::string fired;
};

TEST_F(PowerMenu, ARefusedPowerStaysAndTheLastOneTakesTheButtonAway) {
  offer({"freeze", "clone"});
  tap("powers");
  allowed = false;
  tap("freeze");
  EXPECT_EQ(timesPlayed(t, "wrong.wav"), 1);
  allowed = true;
  tap("freeze");
  tap("clone");
  EXPECT_EQ(fired, "freeze clone ");
  EXPECT_FALSE(menu->canOpen());
  menu->restoreItem("clone");
  tap("powers");
  EXPECT_FALSE(menu->isOpen());
  tap("powers");
  tap("clone");
  EXPECT_EQ(fired, "freeze clone clone ");
}

TEST_F(PowerMenu, WaitingPowersMoveUpAndNoneIsLostByARestore) {
  offer({"freeze", "clone", "playerup", "goalsmall", "plustime"});
  menu->useSlot(1);
  menu->useSlot(1);
  EXPECT_EQ(std::exchange(fired, ""), "clone goalsmall ");
  menu->restoreItem("clone");
  menu->restoreItem("goalsmall");
  menu->restoreItem("freeze");  // was never used
  EXPECT_EQ(menu->powersLeft(), 5);
  for (int slot : {1, 1, 0, 0, 2}) menu->useSlot(slot);
  EXPECT_EQ(fired, "clone goalsmall freeze playerup ");
  menu->useSlot(1);
  EXPECT_EQ(menu->powersLeft(), 0);
}

TEST_F(PowerMenu, APowerByChanceSitsInTheMiddle) {
  delegate()->match.roomFeatures = {RoomFeature::randomItem};
  offer({"freeze"});
  menu->useSlot(0);
  EXPECT_EQ(fired, "");
  menu->useSlot(1);
  EXPECT_EQ(fired, "freeze ");
}

TEST_F(PowerMenu, OfferedPowersGetDearerAndNeverCostMoreThanOneHas) {
  offer({});
  UserSettings::getInstance()->setDiamond(9);
  menu->displayDiamondItems(false, 3);
  ASSERT_EQ(std::set(menu->selected().begin(), menu->selected().end()).size(), 3u);
  for (int slot : {0, 2, 1}) menu->useSlot(slot);
  EXPECT_EQ(fired, "2 3 ");
  EXPECT_EQ(UserSettings::getInstance()->getDiamond(), 4);
  UserSettings::getInstance()->setDiamond(5);
  menu->useSlot(1);
  EXPECT_EQ(fired, "2 3 5 ");

  menu->setSelected({"freeze", "clone"});  // picked for the next match
  menu->reset();
  menu->useSlot(0);
  EXPECT_EQ(fired, "2 3 5 freeze ");
  EXPECT_EQ(timesPlayed(t, "purchase.wav"), 3);
}

TEST_F(PowerMenu, AnOfferNeedsAGapOfTwoToFiveAndNoPowersLeft) {
  const struct {
    int gap;
    size_t powersLeft, most;
  } cases[] = {{1, 0, 0}, {2, 0, 1}, {3, 0, 1}, {5, 0, 3}, {6, 0, 0}, {3, 1, 0}};
  delegate()->numbers["showDiamondItemsRatio2"] = 100;
  for (const auto& c : cases) {
    size_t most = 0;
    for (int match = 0; match < 20; ++match) {
      offer(std::vector<std::string>(c.powersLeft, "freeze"));
      for (int i = 0; i < 30; ++i) menu->showDiamondItems(11, 0, c.gap);
      if (menu->offerActive()) most = std::max(most, menu->selected().size());
    }
    EXPECT_EQ(most, c.most) << "gap " << c.gap;
  }
}

TEST_F(PowerMenu, WhoTrailsIsOfferedAnAttackAndWhoLeadsADefence) {
  delegate()->numbers["showDiamondItemsRatio2"] = 100;
  for (int match = 0; match < 20; ++match) {
    for (const bool leads : {false, true}) {
      offer({});
      for (int i = 0; i < 30; ++i) menu->showDiamondItems(11, leads ? 3 : 0, leads ? 0 : 3);
      ASSERT_TRUE(menu->offerActive());
      EXPECT_TRUE(std::ranges::count(leads ? diamondDefenceItems() : diamondAttackItems(), menu->selected().at(0), &FGameItemInfo::key));
    }
  }
}

}  // namespace
