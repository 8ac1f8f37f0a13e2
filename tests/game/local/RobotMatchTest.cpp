#include "PlayedMatch.h"
#include "core/Commands.h"
#include "core/Stored.h"
#include "game/hud/ScoreBoard.h"

namespace {

struct RobotMatch : testing::Test {
  RobotMatch() {
    robotsToBeat = 1;
    launchMatch({.roomFeatures = {RoomFeature::noSuperPowers}});
    EXPECT_TRUE(t.comes(Game::isCurrentlyPlayingMatch, 60));
  }
  void stayAway(double seconds) {
    t.background();
    t.sleep(seconds);
    t.foreground();
    t.step(2);
  }
  FakeServer server;
  PlayedMatch t{{.pictures = false}, &server};
  Stored<int> robotsToBeat{"defeatRobotsBeforeOnline", 0, Key::Scrambled};
};

TEST_F(RobotMatch, AWinCountsOnceAndIsReportedWithItsScore) {
  t.scoreGoal();
  t.match().local.endMatch();
  ASSERT_TRUE(t.comes([&] { return t.match().context.matchOver; }));
  EXPECT_EQ(server.latest(command::matchResult).number("won"), t.match().context.mySide);
  EXPECT_EQ(robotsToBeat.get(), 0);
  EXPECT_EQ(Stored<int>("consecutiveRobotWins", 0, Key::Scrambled).get(), 0);
}

TEST_F(RobotMatch, ADrawIsPlayedOutInASpecialRoomAndElsewhereBeatsNobody) {
  MatchSetup& setup = t.match().context.setup;
  setup.specialRoomMatch = true;
  t.match().local.endMatch();
  t.step(2);
  EXPECT_TRUE(t.match().stage.scoreBoard->goldenGoal);
  setup.specialRoomMatch = false;
  t.match().local.endMatch();
  ASSERT_TRUE(t.comes([&] { return t.match().context.matchOver; }));
  EXPECT_EQ(robotsToBeat.get(), 1);
}

TEST_F(RobotMatch, AWinOutlastsAnAbsenceBetweenTheFinalWhistleAndTheResult) {
  t.scoreGoal();
  t.match().local.endMatch();
  t.step();
  ASSERT_FALSE(t.match().context.matchOver);
  stayAway(17);
  ASSERT_TRUE(t.comes([&] { return !Game::current() || t.match().context.matchOver; }));
  t.step(60);
  EXPECT_TRUE(Game::current());
  EXPECT_FALSE(t.findText("Connection Lost"));
}

TEST_F(RobotMatch, AShortAbsenceLooksLikeABadLineAndALongOneEndsIt) {
  stayAway(3);
  EXPECT_TRUE(t.findText("You are experiencing connection problems"));
  const float clock = t.match().local.secondsLeft;
  t.step(50);
  EXPECT_EQ(t.match().local.secondsLeft, clock);
  ASSERT_TRUE(t.comes([&] { return t.match().local.secondsLeft < clock - 1; }));
  EXPECT_FALSE(t.findText("You are experiencing connection problems"));

  stayAway(17);
  EXPECT_TRUE(t.comes([&] { return !Game::current() && t.findText("Connection Lost"); }));
}

}  // namespace
