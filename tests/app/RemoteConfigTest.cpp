#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "net/SocketTCP.h"
#include "teams/service/Api.h"

namespace {

struct Configured : FakeServer {
  Configured() {
    answer(106, [this](const Json&) { return config; });
  }
  std::string config = R"({"status":"busy"})";
};

struct RemoteConfigThreads : testing::Test {
  // Fetches this as the next configuration, without a restart.
  void take(const std::string& result) {
    server.config = R"({"status":"ok","result":)" + result + "}";
    const int before = server.times(106);
    d->configReceived = false;
    d->fetchConfigFromServer();
    ASSERT_TRUE(game.comes([&] { return server.times(106) > before && d->configReceived; }));
  }
  Configured server;
  Play game{&server, {.pictures = false}};
  Delegate* d = delegate();
};

}  // namespace

TEST_F(RemoteConfigThreads, AsksUntilOneReplyHasBeenTaken) {
  EXPECT_FALSE(d->configReceived);  // refused so far
  EXPECT_TRUE(d->featureOn("store"));
  EXPECT_EQ(d->number("pauseWaitTime"), 10);
  server.config = R"({"status":"ok","result":{}})";
  ASSERT_TRUE(game.comes([&] { return d->configReceived; })) << "on the same line";
  const int asked = server.times(106);
  d->fetchConfigFromServer();
  game.step(12);
  EXPECT_EQ(server.times(106), asked);
}

TEST_F(RemoteConfigThreads, TakesEachMemberInItsOwnWay) {
  take(R"({"features":{"store":false,"news":0,"team":"no","wheel":true},"playerRoomTabs":{"ball":false,"rules":0},
           "skillLevels":{"kick":14,"jump":0,"move":"fast"},"friendBetDelay":true,"friendBetDelaySeconds":-5,
           "hideFreeGoldAndroid":false,"hideLast5Matches":true,"roomInfo":{"startMatch":"One\\nTwo","specialRooms":3},
           "backgrounds":{"menuSky":"night","matchGrass":2,"matchTheme":"cup2018","matchSky":5},
           "bombMinTime":4,"mistakeFrequencyMax":50,"globalPacketLossLatency":2147483647,"clanMemberCountMax":30})");
  EXPECT_FALSE(d->featureOn("store") || d->featureOn("news") || d->featureOn("team"));
  EXPECT_TRUE(d->featureOn("wheel") && d->featureOn("season"));
  EXPECT_TRUE(d->teamDisabled);
  EXPECT_FALSE(d->hideDailyMissions);
  EXPECT_FALSE(d->roomTabOn("ball"));
  EXPECT_TRUE(d->roomTabOn("rules") && d->roomTabOn("match"));
  EXPECT_EQ(d->robotSkillLevels, (std::array{1, 1, 10, 1}));
  EXPECT_EQ(d->number("friendBetDelay"), 0);
  EXPECT_TRUE(d->hideFreeGold && d->hideLast5Matches);
  EXPECT_EQ(d->roomInfoText(d->roomInfoStartMatch, "Info"), "One\nTwo");
  EXPECT_EQ(d->roomInfoText(d->roomInfoSpecialRooms, "Info"), "Info");
  EXPECT_EQ(d->menuSky + d->matchSky, "nightauto");
  EXPECT_EQ(d->matchGrass, 2);
  EXPECT_TRUE(d->cupTheme);
  EXPECT_EQ(TeamManager::getInstance()->clanMemberCountMax, 30);
  EXPECT_EQ(d->number("pauseWaitTime"), 0);  // left out
  EXPECT_EQ(d->number("mistakeFrequencyMax"), 50);
  EXPECT_EQ(d->number("mistakeFrequencyMaxFans"), 700);
  EXPECT_EQ(d->number("bombMaxTime"), 1);
  for (int i = 0; i < 2; ++i) d->newGlobalLantency(250);
  EXPECT_EQ(d->getGlobalLatency(), 10'000);

  take(R"({"clanMemberCountMax":"many","bombMaxTime":7})");
  EXPECT_EQ(d->number("mistakeFrequencyMax"), 50);
  EXPECT_EQ(d->number("bombMaxTime"), 1);  // one end of the range counts only together with the other
  EXPECT_FALSE(d->featureOn("store"));     // only a new list replaces it
  EXPECT_TRUE(d->roomTabOn("ball") && d->hideLast5Matches && d->cupTheme);
  EXPECT_EQ(TeamManager::getInstance()->clanMemberCountMax, 30);
}

TEST_F(RemoteConfigThreads, EndsWithItsServer) {
  take(R"({"features":{"store":false},"teamMatchDisabled":true,"backgrounds":{"matchSky":"night"},
           "mistakeFrequencyMax":50,"clanMemberCountMax":30})");
  Configured other;
  Alive alive;
  other.world.loggedIn.connect(alive, [](auto&, auto& result) { result.erase("usernameChangePrice"); });
  other.config = R"({"status":"ok","result":{}})";
  EXPECT_EQ(d->number("usernameChangePrice"), 50);  // came with the login
  game.logIn(other);
  EXPECT_TRUE(d->featureOn("store"));
  EXPECT_FALSE(d->teamMatchDisabled);
  EXPECT_EQ(d->matchSky, "auto");
  EXPECT_EQ(d->number("mistakeFrequencyMax"), 100);
  EXPECT_EQ(d->number("usernameChangePrice"), 0);
  EXPECT_EQ(TeamManager::getInstance()->clanMemberCountMax, 24);
}

TEST_F(RemoteConfigThreads, HoldsForTheNextAccountOnTheSameServer) {
  take(R"({"features":{"store":false}})");
  server.mute(106);
  GameManager::getInstance()->loggedOut();
  game.logIn(server, "bob");
  EXPECT_FALSE(d->featureOn("store"));
}

TEST_F(RemoteConfigThreads, GivesRobotsToNewcomersAlone) {
  UserSettings::getInstance()->setSupporters(500);
  take(R"({"forceFakePlayer":true})");
  EXPECT_FALSE(d->forceFakePlayer);
  UserSettings::getInstance()->setSupporters(499);
  Stored<double> last("lastForceFakePlayerTime", 0, Key::Scrambled);
  last = double(int64_t(engine::epochSeconds() / 60)) - 360;
  take(R"({"forceFakePlayer":true})");
  EXPECT_FALSE(d->forceFakePlayer);
  last = last - 1;
  take(R"({"forceFakePlayer":true})");
  EXPECT_TRUE(d->forceFakePlayer);
}
