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

struct TroubleThreads : Startup {
  TroubleThreads() {
    begin();
    UserSettings::getInstance()->setLoggedIn(true, "ada", "Secret7");
  }
  // The message stands there, its button leads on, and nothing is left that waits.
  void expectMessage(const std::string& title, const std::string& next) {
    ASSERT_TRUE(see(title)) << title;
    shot("trouble-" + title);
    EXPECT_FALSE(t->findText("Logging In")) << "behind the message";
    tap("Okay");
    EXPECT_TRUE(see(next)) << title;
  }
  // Time that nothing happens in.
  void wait(float seconds) {
    t->until([] { return false; }, seconds);
  }
  void logIn() {
    connect();
    tapTitle();
  }
};

TEST_F(TroubleThreads, AWrongPasswordLeadsToTheRegisterPage) {
  server.answer(command::login, [](const Json&) { return R"({"status":"error","error":"Wrong password"})"; });
  logIn();
  expectMessage("Login Failed", "New Player");
  EXPECT_TRUE(UserSettings::getInstance()->loggedIn);
}

TEST_F(TroubleThreads, ABusyOrSilentServerLeadsBackToTheList) {
  server.answer(command::login, [](const Json&) { return R"({"status":"error","error":"Server is BUSY"})"; });
  logIn();
  expectMessage("Server Maintenance", "Play Offline");
  server.mute(command::login);
  logIn();
  ASSERT_TRUE(soon([&] { return server.times(command::login) == 2; }));
  wait(16);
  expectMessage("Connection Error", "Play Offline");
  server.mute(command::login, false);
  server.refusing = true;
  tap("Stand-in");
  t->step(40);
  shot("connecting");
  wait(35);
  expectMessage("Connection Error", "Play Offline");
}

TEST_F(TroubleThreads, ALineLostInTheBackgroundIsMadeAnew) {
  connect();
  t->background();
  server.drop();
  t->sleep(600);
  t->foreground();
  const int before = server.connects;
  ASSERT_TRUE(soon([&] { return server.connects > before; }));
  ASSERT_TRUE(see("Tap to play"));
  tapTitle();
  EXPECT_TRUE(arrive("Modes"));
}

TEST_F(TroubleThreads, WithoutAServerNobodyWaitsForAnAccountForEver) {
  UserSettings::getInstance()->setLoggedIn(false, "", "");
  connect();
  tapTitle();
  server.refusing = true;
  tap("New Player");
  wait(100);
  expectMessage("Connection Error", "Play Offline");
}

TEST_F(TroubleThreads, ALineLostOnTheWayToTheHomePageLeadsBackToTheList) {
  for (int number : {command::login, int(Session::JoinLobby), command::catalogue, command::matchVideoAllowances, command::missions,
                     command::runningEvent, command::teamDetail, command::bagState, command::profile, command::skills}) {
    SCOPED_TRACE(number);
    server.mute(number);
    const int before = server.times(number);
    logIn();
    ASSERT_TRUE(soon([&] { return server.times(number) > before; }));
    server.drop();
    expectMessage("Connection Error", "Play Offline");
    server.mute(number, false);
  }
}

TEST_F(TroubleThreads, ALoginElsewhereLeadsBackToTheTitle) {
  logIn();
  ASSERT_TRUE(arrive("Modes"));
  server.push(command::loggedOnElsewhere, "{}");
  expectMessage("Logged on Another Device", "Tap to play");
  tapTitle();
  EXPECT_TRUE(arrive("Modes"));
}

TEST_F(TroubleThreads, ATitleLeftDuringTheLoginPutsNoMessageOnTheNextPage) {
  for (int number : {command::login, int(Session::JoinLobby), command::profile}) {
    SCOPED_TRACE(number);
    server.mute(number);
    const int before = server.times(number);
    logIn();
    ASSERT_TRUE(soon([&] { return server.times(number) > before; }));
    ServerManager::getInstance()->backToServerList();  // between two frames: the request fails before the page has gone
    ASSERT_TRUE(see("Play Offline"));
    ASSERT_FALSE(t->findText("Connection Error"));
    server.mute(number, false);
  }
  logIn();
  EXPECT_TRUE(arrive("Modes"));
}

TEST_F(TroubleThreads, AStepThatHearsNothingIsLeftOutUnlessItIsNeeded) {
  logIn();
  ASSERT_TRUE(arrive("Modes"));
  for (bool needed : {false, true}) {
    bool wentOn = false, failed = false;
    StartupChain chain(::app, {{[](Fn, auto&) {}, needed}, {[&](Fn, auto&) { wentOn = true; }}}, {}, [&] { failed = true; });
    chain.start();
    EXPECT_TRUE(comes(
        *t, [&] { return wentOn || failed; }, 25));
    EXPECT_EQ(failed, needed);
  }
}

TEST_F(TroubleThreads, NobodyIsOnlineWithTheOfflineProfile) {
  int ended = 0, putAside = 0;
  accountEnded.connect(::app, [&] { ++ended; });
  accountPutAside.connect(::app, [&] { ++putAside; });
  tap("Play Offline");
  ASSERT_TRUE(arrive("Modes"));
  EXPECT_EQ(putAside, 1);
  ServerManager::getInstance()->backToServerList();
  server.mute(command::profile);
  logIn();
  EXPECT_EQ(putAside, 2);
  ASSERT_TRUE(soon([&] { return server.times(command::profile) > 0; }));
  wait(19);
  expectMessage("Connection Error", "Play Offline");

  server.mute(command::profile, false);
  server.answer(command::login, [](const Json&) { return R"({"status":"error","error":"Wrong password"})"; });
  logIn();
  expectMessage("Login Failed", "New Player");
  UserSettings::getInstance()->setLoggedIn(true, "ada", "Secret8");  // the same account, though the profile says "Player"
  EXPECT_EQ(ended, 0);
}

TEST_F(TroubleThreads, AServerThatKeepsRefusingWhatIsNeededLeadsBackToTheList) {
  for (int number : {int(Session::JoinLobby), command::profile}) {
    server.answer(number, [](const Json&) { return R"({"status":"error","error":"Not now"})"; });
    logIn();
    expectMessage("Connection Error", "Play Offline");
    EXPECT_EQ(server.times(number), 3) << number;
    server.answer(number, [](const Json&) { return R"({"status":"ok","result":{}})"; });
  }
}

TEST_F(TroubleThreads, TooManyClashesWithAnotherDeviceLockTheLoginForAWhile) {
  constexpr double now = 1'800'000'000;
  Stored<double> until("multiLoginBanTime"), window("multiLoginEnableTime"), clashes("multiLoginTryCount");
  t->date(now);
  clashes = 3;
  window = now + 60;
  logIn();
  expectMessage("Logged on Another Device", "Tap to play");  // the server is chosen already
  EXPECT_EQ(server.times(command::login), 0);
  EXPECT_NEAR(until, now + 900, 5);

  tapTitle();
  expectMessage("Logged on Another Device", "Tap to play");
  t->date(now - 5000);  // set back: the lock must not grow with it
  tapTitle();
  EXPECT_TRUE(arrive("Modes"));
}

}  // namespace
