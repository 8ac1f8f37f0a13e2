// Whatever goes wrong before the home page ends in a message and a way on.
#include "Startup.h"
#include "core/Ask.h"
#include "core/Commands.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "engine/Clock.h"
#include "net/Session.h"
#include "net/servers/ServerManager.h"
#include "progress/bags/Commands.h"
#include "progress/events/Commands.h"
#include "progress/missions/Commands.h"
#include "scenes/title/StartupChain.h"
#include "store/ads/Commands.h"
#include "teams/service/Commands.h"

namespace {

struct TroubleThreads : StartupAtServer {
  TroubleThreads() { UserSettings::getInstance()->setLoggedIn(true, "ada", "Secret7"); }
  // The message is there without a "Logging In" behind it, and its button leads to `next`.
  void expectMessage(const std::string& title, const std::string& next) {
    ASSERT_TRUE(sees(title)) << title;
    keepPicture("trouble-" + title);
    EXPECT_FALSE(findText("Logging In")) << "behind the message";
    tap("Okay");
    EXPECT_TRUE(sees(next)) << title;
  }
};

TEST_F(TroubleThreads, AWrongPasswordLeadsToTheRegisterPage) {
  server.answer(command::login, [](const Json&) { return R"({"status":"error","error":"Wrong password"})"; });
  enter();
  expectMessage("Login Failed", "New Player");
  EXPECT_TRUE(UserSettings::getInstance()->loggedIn);
}

TEST_F(TroubleThreads, AnImpatientPlayerLogsInOnce) {
  server.delay(command::login, 1);
  enter();
  for (int i = 0; i < 3; ++i) {
    press({.5_w, .5_h});
    release();
    step(2);
  }
  ASSERT_TRUE(arrivesOn(pages::Modes));
  EXPECT_EQ(server.times(command::login), 1);
}

TEST_F(TroubleThreads, ABusyOrSilentServerLeadsBackToTheList) {
  server.answer(command::login, [](const Json&) { return R"({"status":"error","error":"Server is BUSY"})"; });
  enter();
  expectMessage("Server Maintenance", "Play Offline");
  server.mute(command::login);
  enter();
  ASSERT_TRUE(comes([&] { return server.times(command::login) == 2; }));
  pass(16);
  expectMessage("Connection Error", "Play Offline");
  server.mute(command::login, false);
  server.refusing = true;
  tap("Stand-in");
  step(40);
  keepPicture("connecting");
  pass(35);
  expectMessage("Connection Error", "Play Offline");
}

TEST_F(TroubleThreads, ALineLostInTheBackgroundIsMadeAnew) {
  tap("Stand-in");
  ASSERT_TRUE(sees("Tap to play"));
  background();
  server.drop();
  sleep(600);
  foreground();
  const int before = server.connects;
  ASSERT_TRUE(comes([&] { return server.connects > before; }));
  tap("Tap to play");
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(TroubleThreads, WithoutAServerNobodyWaitsForAnAccountForEver) {
  UserSettings::getInstance()->setLoggedIn(false, "", "");
  enter();
  server.refusing = true;
  tap("New Player");
  pass(100);
  expectMessage("Connection Error", "Play Offline");
}

TEST_F(TroubleThreads, ALineLostOnTheWayToTheHomePageLeadsBackToTheList) {
  for (int number : {command::login, int(Session::JoinLobby), command::catalogue, command::matchVideoAllowances, command::missions,
                     command::runningEvent, command::teamDetail, command::bagState, command::profile, command::skills}) {
    SCOPED_TRACE(number);
    server.mute(number);
    const int before = server.times(number);
    enter();
    ASSERT_TRUE(comes([&] { return server.times(number) > before; }));
    server.drop();
    expectMessage("Connection Error", "Play Offline");
    server.mute(number, false);
  }
}

TEST_F(TroubleThreads, ALoginElsewhereLeadsBackToTheTitle) {
  enter();
  ASSERT_TRUE(arrivesOn(pages::Modes));
  server.push(command::loggedOnElsewhere, "{}");
  expectMessage("Logged on Another Device", "Tap to play");
  tap("Tap to play");
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(TroubleThreads, ATitleLeftDuringTheLoginPutsNoMessageOnTheNextPage) {
  for (int number : {command::login, int(Session::JoinLobby), command::profile}) {
    SCOPED_TRACE(number);
    server.mute(number);
    const int before = server.times(number);
    enter();
    ASSERT_TRUE(comes([&] { return server.times(number) > before; }));
    ServerManager::getInstance()->backToServerList();  // between two frames: the request fails before the page has gone
    ASSERT_TRUE(sees("Play Offline"));
    ASSERT_FALSE(findText("Connection Error"));
    server.mute(number, false);
  }
  enter();
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(TroubleThreads, AStepThatHearsNothingIsLeftOutUnlessItIsNeeded) {
  enter();
  ASSERT_TRUE(arrivesOn(pages::Modes));
  for (bool needed : {false, true}) {
    int wentOn = 0;
    bool failed = false;
    Fn late;
    StartupChain chain(::app, {{[&](Fn next, auto&) { late = next; }, needed}, {[&](Fn, auto&) { ++wentOn; }}}, {}, [&] { failed = true; });
    chain.start();
    EXPECT_TRUE(comes([&] { return wentOn > 0 || failed; }, 25));
    EXPECT_EQ(failed, needed);
    late();
    EXPECT_LE(wentOn, 1);
  }
}

TEST_F(TroubleThreads, NobodyIsOnlineWithTheOfflineProfile) {
  int ended = 0, putAside = 0;
  accountEnded.connect(::app, [&] { ++ended; });
  accountPutAside.connect(::app, [&] { ++putAside; });
  tap("Play Offline");
  ASSERT_TRUE(arrivesOn(pages::Modes));
  EXPECT_EQ(putAside, 1);
  ServerManager::getInstance()->backToServerList();
  server.mute(command::profile);
  enter();
  EXPECT_EQ(putAside, 2);
  ASSERT_TRUE(comes([&] { return server.times(command::profile) > 0; }));
  pass(19);
  expectMessage("Connection Error", "Play Offline");

  server.mute(command::profile, false);
  server.answer(command::login, [](const Json&) { return R"({"status":"error","error":"Wrong password"})"; });
  enter();
  expectMessage("Login Failed", "New Player");
  UserSettings::getInstance()->setLoggedIn(true, "ada", "Secret8");  // the same account, though the profile says "Player"
  EXPECT_EQ(ended, 0);
}

TEST_F(TroubleThreads, AServerThatKeepsRefusingWhatIsNeededLeadsBackToTheList) {
  for (int number : {int(Session::JoinLobby), command::profile}) {
    server.answer(number, [](const Json&) { return R"({"status":"error","error":"Not now"})"; });
    enter();
    expectMessage("Connection Error", "Play Offline");
    EXPECT_EQ(server.times(number), 3) << number;
    server.answer(number, [](const Json&) { return R"({"status":"ok","result":{}})"; });
  }
}

TEST_F(TroubleThreads, TooManyClashesWithAnotherDeviceLockTheLoginForAWhile) {
  constexpr double now = 1'800'000'000;
  Stored<double> until("multiLoginBanTime"), window("multiLoginEnableTime"), clashes("multiLoginTryCount");
  date(now);
  clashes = 3;
  window = now + 60;
  enter();
  expectMessage("Logged on Another Device", "Tap to play");  // the server is chosen already
  EXPECT_EQ(server.times(command::login), 0);
  EXPECT_NEAR(until, now + 900, 5);

  tap("Tap to play");
  expectMessage("Logged on Another Device", "Tap to play");
  date(now - 5000);  // the clock is set back, which must not make the lock longer
  tap("Tap to play");
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

}  // namespace
