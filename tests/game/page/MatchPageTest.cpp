#include "Monkey.h"
#include "PlayedMatch.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/items/PopupSelectItems.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

void pressBack(PlayedMatch& t) {
  t.key(6, true);
  t.key(6, false);
  t.step(15);
}

bool clockRuns(PlayedMatch& t) {
  const float clock = t.match().local.secondsLeft;
  t.step(10);
  return t.match().local.secondsLeft < clock;
}

TEST(MatchPage, TheBackKeyAndTheBackgroundPauseACupMatchUntilTheMenuIsClosed) {
  PlayedMatch t;
  t.begin({.constraint = 2});
  t.parkBall();
  pressBack(t);
  EXPECT_FALSE(clockRuns(t));
  EXPECT_TRUE(t.findText(t.match().context.objective().composedText));
  DialogSimpleAlert::show("Volume", "Opened from the menu");
  pressBack(t);
  EXPECT_FALSE(t.findText("Opened from the menu"));
  EXPECT_FALSE(clockRuns(t));
  pressBack(t);
  EXPECT_TRUE(clockRuns(t));

  t.background();
  t.foreground();
  EXPECT_FALSE(clockRuns(t));
  pressBack(t);
  EXPECT_TRUE(clockRuns(t));
}

TEST(MatchPage, TheBackKeyClosesWhatTheMenuHasOpenedEvenWhenThePickRunsOut) {
  PlayedMatch t;
  t.launch({.powerSlots = 3});
  t.answer("Start");
  ASSERT_TRUE(t.comes([&] { return t.match().stage.popupSelectItems->popup->isOpen(); }));
  pressBack(t);
  DialogSimpleAlert::show("Volume", "Opened from the menu");
  t.match().stage.popupSelectItems->close();
  pressBack(t);
  EXPECT_FALSE(t.findText("Opened from the menu"));
  EXPECT_TRUE(t.match().stage.menuInGame->isOpen());
}

TEST(MatchPage, PowersThatWerePickedAreTappedOnceAndLeaveTheServersStock) {
  FakeServer server;
  server.player("ada").powers = {{"playerup", 2}, {"freeze", 2}};
  PlayedMatch t({.pictures = false}, &server);
  t.launch({.powerSlots = 3});
  t.answer("Start");
  ASSERT_TRUE(t.comes([&] { return t.find("playerup"); }));
  t.step(30);
  for (const char* power : {"playerup", "freeze"}) {
    t.tap(t.find(power));
    t.step(10);
  }
  t.answer("Continue");
  t.reachKickOff();
  t.parkBall();

  t.tap(t.find("powers"));
  t.idle(15);
  t.tap(t.find("playerup"));
  t.idle(15);
  EXPECT_TRUE(t.me().isSizeUp());
  EXPECT_FALSE(t.find("playerup"));
  EXPECT_TRUE(t.comes([&] { return server.player("ada").powers["playerup"] == 1; }));
  EXPECT_EQ(t.match().stage.useItemMenu->powersLeft(), 1);
}

TEST(MatchPage, AMatchThatIsLeftInTheMiddleOfEverythingLeavesNothingToTheNext) {
  PlayedMatch t;
  t.begin({.feature = RoomFeature::chaos, .powerMode = "bomb", .largeStadium = true});
  t.idle(30);
  t.scoreGoal();
  pressBack(t);
  t.tap(t.find("exit"));
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }));
  EXPECT_FALSE(Game::current());
  t.step(200);

  t.begin();
  EXPECT_EQ(t.ownGoals(), 0);
  EXPECT_EQ(delegate()->match.stadiumScale, 1);
  EXPECT_FALSE(t.match().stage.bombSprite->visible());
}

TEST(MatchPage, SurvivesTheMonkeyInACustomMatch) {
  PlayedMatch t;
  letMonkeyLoose(t, {.open = [] { PlayedMatch::launch({.constraint = 3, .rules = {.length = 10}, .powerSlots = 3}); }});
}

TEST(MatchPage, SurvivesTheMonkeyInTheTraining) {
  PlayedMatch t;
  letMonkeyLoose(t, {.open = [] { delegate()->gotoTutorial(); }});
}

}  // namespace
