// What the server counts from day to day.
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "progress/events/Commands.h"
#include "progress/missions/Commands.h"
#include "progress/wheel/Commands.h"
#include "standin/FakeServer.h"
#include "standin/answers/Progress.h"

namespace standin {
namespace {

struct Days : testing::Test {
  FakeServer server;
  Person& ada = server.as("ada");

  Days() {  // begins on a Tuesday at 14:13, and a day ends at 8:00 UTC
    setenv("TZ", "PST8", 1);
    tzset();
  }
};

TEST_F(Days, TheWheelCountsThoseOnWhichThePlayerCameAtAnyHour) {
  constexpr struct {
    const char* when;
    double hoursLater;
    int streak;
  } visits[] = {{"Tuesday, 14:13", 0, 1},  {"Wednesday, 17:13", 27, 2}, {"Wednesday, 23:13", 6, 2},
                {"Thursday, 00:13", 1, 3}, {"Friday, 23:13", 47, 4},    {"Sunday, 00:13", 25, 1}};
  for (const auto& visit : visits) {
    server.world.shift(visit.hoursLater * 3600);
    EXPECT_EQ(ada.ask(command::wheel).result.number("dailySpin"), visit.streak) << visit.when;
  }
}

TEST_F(Days, ANewPeriodOfMissionsContinuesTheStreakUnlessADayWasLeftOut) {
  const auto finishAll = [this] {
    ada.ask(command::assignMissions, {{"missions", std::vector<Body>{{{"id", 1}}, {{"id", 2}}, {{"id", 3}}}}});
    for (int id : {1, 2, 3}) ada.ask(command::collectMissionReward, {{"reward_type", "gold"}, {"id", id}});
    return ada.ask(command::collectMissionReward, {{"reward_type", "diamond"}, {"id", -1}});
  };
  const auto streak = [this] { return ada.ask(command::missions).result.number("consecutiveMissionsCount"); };
  ASSERT_TRUE(finishAll().ok);
  server.world.shift(23 * 3600);
  EXPECT_FALSE(finishAll().ok) << "Wednesday, 13:13, is an hour too early";
  server.world.shift(34 * 3600);
  EXPECT_EQ(streak(), 1) << "Thursday, 23:13";
  ASSERT_TRUE(finishAll().ok);
  EXPECT_EQ(streak(), 2);
  server.world.shift(7 * 24 * 3600);
  EXPECT_EQ(streak(), 0) << "a week later";
}

TEST_F(Days, OneEventFollowsAnotherAlsoAfterARestart) {
  World before;
  before.seed();
  server.world.restore(before.saved());
  server.world.seed();
  const auto event = [this] { return server.as("ada").ask(command::runningEvent).result; };
  server.world.subject<Events>().advance(server.player("ada"), "playMatchNormal");
  ASSERT_EQ(event().text("eventProgress"), "1/3");
  for (int i = 0; i < 2; ++i) {
    server.world.shift(event().number("remainingSeconds") + 5 * 86400);
    EXPECT_EQ(event().text("eventProgress"), "0/3");
    EXPECT_GT(event().number("remainingSeconds"), 86400);
  }
}

}  // namespace
}  // namespace standin
