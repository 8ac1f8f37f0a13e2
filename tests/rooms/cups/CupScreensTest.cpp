#include <gtest/gtest.h>

#include "Monkey.h"
#include "Play.h"
#include "Sounds.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "platform/Activity.h"
#include "rooms/cups/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

struct CupScreens : testing::Test {
  Play t;
  ZebCupManager& cups = *ZebCupManager::getInstance();
  UserSettings& user = *UserSettings::getInstance();
  engine::Weak<Node> matchPage;

  void tap(const std::string& text) {
    Node* node = t.findText(text);
    ASSERT_TRUE(node) << text;
    t.tap(node);
    t.step(15);
  }
  void swipe(float by) {
    t.press({.5_w, .5_h});
    for (int i = 1; i <= 10; ++i) {
      t.drag({.5_w + by * float(i) / 10, .5_h});
      t.step();
    }
    t.step(10);
    t.release();
    t.step(60);
  }
  void showList() {
    openCups();
    t.step(40);
  }
  void showLadder(int cup, int level) {
    cups.setCupLevel(cup, level);
    cups.selectedCup = cup;
    cups.returnToLadder = true;
    showList();
  }
  // As the match page does, with the player on the right.
  void endMatch(int cup, int level, int own, int others) {
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
    t.step();
    cups.selectedCup = cup;
    cups.setCurrentCupLevel(level);
    cups.bookMatch(own, others);
    matchPage = engine::page();
    openCupGameEnd(2, others, own);
    t.step(30);
  }
  void comeHome() {
    ASSERT_TRUE(t.comes([&] { return !matchPage && !delegate()->pageSwitching; }));
    EXPECT_EQ(delegate()->pageState, pages::Modes);
    ASSERT_TRUE(t.comes([] { return !PopupManager::getInstance()->openStack().empty(); }));
  }
  float xOf(const std::string& name) { return t.find(name)->toScreen({}).x; }
};

TEST_F(CupScreens, ASwipeMovesOneCardAndATapOpensItsLadder) {
  showList();
  swipe(100_u);
  swipe(-45_u);
  EXPECT_NEAR(t.findText("Beginner")->toScreen({}).x, .5_w, 1) << "nothing lies before the first, and a short swipe springs back";
  EXPECT_FALSE(isCupLadderOpen());
  swipe(-900_u);
  EXPECT_NEAR(t.findText("Amateur")->toScreen({}).x, .5_w, 1);
  tap("Amateur");
  EXPECT_TRUE(isCupLadderOpen());
  EXPECT_FALSE(t.findText("Custom Match"));
  EXPECT_EQ(cups.getCupLevel(1), 0);
  EXPECT_EQ(cups.getCupLevel(0), -1);
  t.tap(t.find("close"));
  t.step(2);
  EXPECT_FALSE(isCupLadderOpen());
  ASSERT_TRUE(t.findText("Continue"));
  EXPECT_NEAR(t.findText("Continue")->toScreen({}).x, .5_w, .4_h) << "on the card that was opened";
}

TEST_F(CupScreens, ACustomMatchStartsFromTheList) {
  showList();
  tap("Custom Match");
  t.step(15);
  t.tap(t.find("action"));
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Game; }));
  EXPECT_TRUE(cups.customMatch);
}

TEST_F(CupScreens, HoldingTheSecondCardAsksForAnAdvertisementInsteadOfOpeningIt) {
  cups.selectedCup = 1;
  showList();
  t.press({.5_w, .5_h});
  t.step(185);
  t.release();
  t.step(15);
  EXPECT_EQ(std::ranges::count(platform::activity().calls, "showNativeAd", &platform::Call::name), 1);
  EXPECT_FALSE(isCupLadderOpen());
}

TEST_F(CupScreens, AWinMovesTheFigureAStepFurther) {
  cups.setCupLevel(2, 4);
  endMatch(2, 4, 3, 1);
  EXPECT_TRUE(t.findText("You Won"));
  EXPECT_EQ(timesPlayed(t, "forGoldWin.wav"), 1);
  EXPECT_EQ(cups.getCupLevel(2), 5);
  tap("Continue");
  comeHome();
  ASSERT_TRUE(t.until([&] { return timesPlayed(t, "correct.wav"); }));
  t.step(20);
  EXPECT_NEAR(xOf("player"), xOf("step 6"), 1);
  EXPECT_TRUE(t.findText("3 - 1"));
  t.tap(t.find("step 7"));
  t.step(60);
  EXPECT_EQ(delegate()->pageState, pages::Modes) << "it lies ahead";
  t.tap(t.find("step 6"));
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Game; }));
  EXPECT_EQ(cups.getCurrentCupLevel(), 5);
}

TEST_F(CupScreens, FourSetbacksOfAnyKindOfferASkip) {
  cups.setCupLevel(1, 9);
  cups.objective = {.available = true, .failed = true};
  for (auto [own, title] : {std::pair{3, "Failed"}, {1, "Tie"}, {0, "You Lost"}}) {
    endMatch(1, 9, own, 1);
    EXPECT_TRUE(t.findText(title));
    EXPECT_TRUE(t.findText("Continue"));
  }
  EXPECT_EQ(cups.getMatchResult(1, 9), std::pair(0, 0));
  endMatch(1, 9, 0, 2);
  user.setGold(299);
  tap("Skip this match for 300 gold");
  EXPECT_FALSE(t.findText("Skip For"));
  if (t.findText("Okay")) tap("Okay");
  user.setGold(1000);
  tap("Skip this match");
  tap("No");
  EXPECT_EQ(cups.getCupLevel(1), 9);
  tap("Skip this match");
  tap("Yes");
  EXPECT_EQ(user.getGold(), 700);
  EXPECT_EQ(cups.getCupLevel(1), 10);
  EXPECT_FALSE(cups.didLostManyMatches());
  comeHome();
  t.step(60);
  EXPECT_TRUE(t.findText("Skipped"));

  bool fetched = false;
  GameManager::fetchProfileData(app, [&] { fetched = true; });
  ASSERT_TRUE(t.until([&] { return fetched; }));
  EXPECT_EQ(user.getGold(), 100'000 - 300) << "what was paid stays paid";
}

TEST_F(CupScreens, AWinEndsTheRowOfSetbacks) {
  cups.setCupLevel(2, 4);
  for (int own : {0, 0, 0, 3}) endMatch(2, 4, own, 1);
  endMatch(2, 5, 0, 1);
  EXPECT_FALSE(t.findText("Skip"));
}

TEST_F(CupScreens, TheFinalCannotBeSkipped) {
  for (int i = 0; i < 6; ++i) endMatch(0, 15, 0, 1);
  EXPECT_FALSE(t.findText("Skip"));
}

TEST_F(CupScreens, ALostReplayOffersNoSkip) {
  cups.setCupLevel(0, 7);
  for (int i = 0; i < 4; ++i) endMatch(0, 7, 0, 1);
  ASSERT_TRUE(t.findText("Skip"));
  cups.replaying = true;
  endMatch(0, 1, 0, 1);
  EXPECT_TRUE(t.findText("Continue"));
}

TEST_F(CupScreens, ReplaysAndCustomMatchesMoveNobody) {
  cups.setCupLevel(0, 7);
  for (int i = 0; i < 5; ++i) {
    cups.replaying = true;
    endMatch(0, 1, i == 0 ? 5 : 0, 2);
  }
  EXPECT_FALSE(cups.didLostManyMatches());
  EXPECT_TRUE(std::exchange(cups.returnToLadder, false));
  cups.replaying = cups.customMatch = true;
  endMatch(0, 1, 9, 0);
  EXPECT_TRUE(t.findText("Bot"));
  EXPECT_EQ(cups.getMatchResult(0, 1), std::pair(5, 2));
  EXPECT_EQ(cups.getCupLevel(0), 7);
  EXPECT_FALSE(cups.customMatch || cups.returnToLadder || cups.advanceLadder);
}

TEST_F(CupScreens, AWonLevelIsReplayedAfterAQuestionButNotAfterADrag) {
  showLadder(7, 300);
  cups.setObjectiveStringForLevel(299, "Don't allow any goals.");
  Node* step = t.find("step 300");
  t.press(step);
  t.drag(step->toScreen({}) + Vec2{.15_h, 0});
  t.step(20);
  t.release();
  t.step(60);
  EXPECT_FALSE(t.findText("Play Again"));
  t.tap(t.find("rival 300"));
  t.step(15);
  EXPECT_TRUE(t.findText("allow any goals"));
  tap("Yes");
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Game; }));
  EXPECT_TRUE(cups.replaying);
  EXPECT_EQ(cups.getCurrentCupLevel(), 299);
}

TEST_F(CupScreens, ALadderKeepsOnlyTheStepsNearTheScreen) {
  showLadder(7, 500);
  for (int i = 0; i < 8; ++i) swipe(-.45_w);
  EXPECT_NEAR(t.findText("1.000.000")->parent()->toScreen({}).x, .5_w, 1) << "it ends at the trophy";
  EXPECT_LT(t.find("step 512")->parent()->parent()->parent()->children().size(), 10u);
}

TEST_F(CupScreens, AWonCupPaysOnceAndForGood) {
  cups.setCupLevel(0, 15);
  endMatch(0, 15, 1, 0);
  tap("Continue");
  comeHome();
  t.step(30);
  EXPECT_TRUE(t.findText("You earned 10.000 gold!"));
  t.tap(t.find("close"));
  t.step(15);
  EXPECT_TRUE(t.findText("Completed"));
  EXPECT_TRUE(t.findText("110.000"));
  tap("Beginner");
  EXPECT_TRUE(isCupLadderOpen());
  EXPECT_GT(t.find("player")->toScreen({}).y, t.findText("1 - 0")->toScreen({}).y + .15_h) << "the figure covers the final's score";
  EXPECT_EQ(user.getGold(), 110'000);
  user.setGold(0);
  GameManager::fetchProfileData();
  EXPECT_TRUE(t.comes([&] { return user.getGold() == 110'000; }));
}

TEST(CupMonkey, FindsItsWayHome) {
  Play t(nullptr, {.pictures = false});
  ZebCupManager::getInstance()->setCupLevel(0, 5);
  letMonkeyLoose(t, {.open = [] { openCups(); }});
}

}  // namespace
