#include <gtest/gtest.h>

#include "Play.h"
#include "account/links/Api.h"
#include "account/login/Api.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "game/ending/RobotReportPost.h"
#include "net/SocketTCP.h"
#include "platform/Activity.h"
#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "social/news/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

int counter(const char* name) { return Stored<int>(name, 0, Key::Scrambled); }

struct AccountFlowThreads : testing::Test {
  bool comes(const std::function<bool()>& what) { return game.comes(what); }
  FakeServer server;
  Play game{&server};
  Delegate* d = delegate();
  UserSettings* user = UserSettings::getInstance();
};

}  // namespace

TEST_F(AccountFlowThreads, LogsOut) {
  user->setGold(70);
  user->setSeason(4);
  lastReadAnnouncement() = 12;
  int ended = 0;
  accountEnded.connect(app, [&] { ++ended; });
  GameManager::loggedOut();
  EXPECT_TRUE(comes([&] { return server.times(103) == 1; }));
  EXPECT_TRUE(comes([&] { return d->pageState == pages::Splash && !d->pageSwitching; }));
  EXPECT_EQ(ended, 1);
  EXPECT_FALSE(d->mainSocket->connected() || user->loggedIn || user->passwordMatches("rope-and-ladder"));
  EXPECT_EQ(user->getUsername() + user->username + user->password, "");
  EXPECT_EQ(user->getGold() + user->season, 0);
  EXPECT_EQ(lastReadAnnouncement(), -1);
  EXPECT_EQ(counter("defeatRobotsBeforeOnline"), -1);
}

TEST_F(AccountFlowThreads, BeginsWithGameServices) {
  platform::activity().answer("loginToGameServices", [](const platform::Call&) -> platform::Value { return {}; });
  auto* services = GameServicesManager::getInstance();
  services->gameServicesId = "g1";
  GameManager::loginWithGameServices(false);  // has no effect: it works only on the register page
  Stored<bool>("firstshownmenu") = false;     // the first visit would ask by itself
  game.open("Register");
  server.answer(104, [](const Json&) { return R"({"status":"error"})"; });
  GameManager::loginWithGameServices(true);
  EXPECT_TRUE(comes([&] { return server.times(104) == 1; }));
  game.step(5);
  EXPECT_EQ(d->pageState, pages::Register);

  server.mute(104);
  services->gameServicesId = "g1";
  GameManager::loginWithGameServices(false);
  EXPECT_TRUE(comes([&] { return game.findText("Connection Error"); }));
  game.step(10);
  game.tap(game.findText("Okay"));
  server.mute(104, false);

  server.answer(104, [](const Json&) { return R"({"status":"ok","result":{"username":"bob","password":"b0b"}})"; });
  services->gameServicesId = "g1";
  int ended = 0;
  accountEnded.connect(app, [&] { ++ended; });
  GameManager::loginWithGameServices(false);
  EXPECT_TRUE(comes([&] { return d->pageState == pages::Splash; }));
  EXPECT_EQ(ended, 1);  // that of the account before
  EXPECT_TRUE(d->justLoggedIn);
  EXPECT_EQ(user->username + user->password, "bobb0b");
  EXPECT_TRUE(user->sawInfoCup && user->sawInfoSeason);
  EXPECT_EQ(counter("seasonWinsBeforeTake5"), -1);
}

TEST_F(AccountFlowThreads, CountsRobotsForNewcomers) {
  GameManager::justRegistered();
  EXPECT_EQ(counter("defeatRobotsBeforeOnline"), 3);
  EXPECT_EQ(counter("countToShowFirstBundle"), 1);
  EXPECT_TRUE(comes([&] { return !d->pageSwitching; }));
  GameManager::loggedInManually();
  EXPECT_TRUE(comes([&] { return !d->pageSwitching; }));
  GameManager::justRegistered();
  EXPECT_EQ(counter("defeatRobotsBeforeOnline"), -1);
}

TEST_F(AccountFlowThreads, ReportsARobotMatchUntilTheServerHasIt) {
  Stored<std::string> report("offlineAIKillJSON", "", Key::Scrambled);
  report = R"({"won":1})";
  std::string heard;
  server.answer(5506, [&](const Json& body) {
    heard = body.dump();
    return "";
  });
  GameManager::checkOfflineAIKillJSON();
  EXPECT_TRUE(comes([&] { return server.times(5506) == 1; }));
  d->mainSocket->killSocket();
  game.step(5);
  EXPECT_EQ(report.get(), heard);
  game.logIn(server);
  server.answer(5506, [](const Json&) { return R"({"status":"error"})"; });
  GameManager::checkOfflineAIKillJSON();
  EXPECT_TRUE(comes([&] { return report.get().empty(); }));
}

TEST_F(AccountFlowThreads, KeepsTheReportOfANewerMatch) {
  game.open("Store");  // home page and lobby would check by themselves
  Stored<std::string> report("offlineAIKillJSON", "", Key::Scrambled);
  report = R"({"match":1})";
  server.answer(5506, [&](const Json&) {
    RobotReportPost::get().robotMatchBegins({{"match", 2}});
    return R"({"status":"ok"})";
  });
  GameManager::checkOfflineAIKillJSON();
  ASSERT_TRUE(comes([&] { return report.get() == R"({"match":2})"; }));
  EXPECT_FALSE(game.comes([&] { return server.times(5506) > 1; }, 2)) << "its match is still running";
}

TEST_F(AccountFlowThreads, LogsOutWhileThePageChanges) {
  d->page("Menu", true);
  GameManager::loggedOut();
  EXPECT_TRUE(game.until([&] { return d->pageState == pages::Splash; }, 2));
}

TEST_F(AccountFlowThreads, TakesTheProfileThoughWhoAskedHasGone) {
  server.answer(5601, [](const Json&) { return R"({"status":"ok","result":{"user":{"gold":"77"}}})"; });
  GameManager::fetchProfileData(engine::page()->alive, [] { ADD_FAILURE() << "its page has gone"; });
  d->page("Menu");
  EXPECT_TRUE(comes([&] { return user->getGold() == 77; }));
}

TEST_F(AccountFlowThreads, NotesSilentlyOnlyAFacebookLinkThatWasThereBefore) {
  struct {
    bool silent, before;
  } cases[] = {{true, false}, {false, true}, {true, true}};
  for (auto [silent, before] : cases) {
    server.answer(6015, [before = before](const Json&) {
      return Body{{"status", "ok"}, {"result", Body{{"connectedBefore", before}, {"gold", 500}}}}.text();
    });
    user->facebookConnected = false;
    const int asked = server.times(6015);
    const size_t popups = PopupManager::getInstance()->openStack().size();
    GameManager::showFacebookPopup(silent);
    EXPECT_EQ(PopupManager::getInstance()->openStack().size(), popups + !silent) << "the overlay";
    bool answered = false;
    ask(app, 6015, {}, [&](const Reply&) { answered = true; });  // its answer comes after the first one's
    ASSERT_TRUE(comes([&] { return answered; }));
    EXPECT_EQ(server.times(6015), asked + 2);
    if (silent) { EXPECT_EQ(user->facebookConnected, before); }
    PopupManager::getInstance()->closeAllPopups(d->pageState);
  }
}

TEST_F(AccountFlowThreads, HearsWhatTheServerPushes) {
  const size_t popups = PopupManager::getInstance()->openStack().size();
  for (const char* empty : {"{}", R"({"title":"News","message":7})", R"({"message":""})"}) server.push(6005, empty);
  server.push(7106, "{}");
  server.push(6005, R"({"title":"News","message":"Back at noon"})");
  server.push(7106, R"({"username":"bob"})");
  ASSERT_TRUE(comes([&] { return game.findText("bob wants to be your friend."); }));
  EXPECT_TRUE(game.findText("Back at noon"));
  EXPECT_EQ(PopupManager::getInstance()->openStack().size(), popups + 2);
  server.pushBytes(102, "");
  EXPECT_TRUE(game.comes([&] { return game.findText("Logged on Another Device"); }, 5));
}

TEST_F(AccountFlowThreads, ShowsAServersMessageUntilItHasBeenRead) {
  server.push(6005, R"({"title":"News","message":"Back at noon"})");
  const auto seen = [&] { return game.findText("Back at noon"); };
  ASSERT_TRUE(comes(seen));
  game.open("Menu");
  ASSERT_TRUE(comes(seen));
  game.step(20);
  game.tap(game.findText("Okay"));
  game.open("Modes");
  game.step(120);
  EXPECT_FALSE(seen());
}

TEST_F(AccountFlowThreads, FetchesTheProfileUntilItIsThere) {
  int done = 0, refusals = 1;
  server.mute(5601);
  server.answer(5601, [&](const Json&) {
    return refusals-- > 0 ? R"({"status":"error"})" : R"({"status":"ok","result":{"user":{"gold":"1500x"}}})";
  });
  GameManager::fetchProfileData(app, [&] { ++done; });
  EXPECT_FALSE(game.until([&] { return done > 0; }, 14));
  server.mute(5601, false);
  EXPECT_TRUE(comes([&] { return done == 1; }));
  EXPECT_EQ(user->getGold(), 1500);
  EXPECT_TRUE(d->storeNeedsRefresh);

  refusals = 1;
  const int before = server.times(5601);
  GameManager::fetchProfileData(app, [&] { ++done; });
  EXPECT_TRUE(comes([&] { return server.times(5601) > before; }));
  endAccount();
  EXPECT_FALSE(game.comes([&] { return done > 1; }, 4));
  EXPECT_EQ(server.times(5601), before + 1);
  EXPECT_EQ(done, 1);
}

struct LateAnswerThreads : AccountFlowThreads, testing::WithParamInterface<int> {
  const std::map<int, Fn> questions{{104, [] { GameManager::loginWithGameServices(false); }},
                                    {5000, GameManager::checkNewVersion},
                                    {6015, [] { GameManager::showFacebookPopup(true); }}};
};
INSTANTIATE_TEST_SUITE_P(, LateAnswerThreads, testing::Values(104, 5000, 6015));

TEST_P(LateAnswerThreads, LeavesTheNextPageAlone) {
  const int command = GetParam();
  server.answer(command, [](const Json&) {
    return R"({"status":"ok","result":{"username":"bob","password":"b0b","connectedBefore":true,"url":"https://shop.example"}})";
  });
  server.delay(command, 1);
  GameServicesManager::getInstance()->gameServicesId = "g1";
  GameManager::lastVersionCheckMinutes = 0;
  Stored<bool>("firstshownmenu") = false;  // the first visit would ask by itself
  game.open("Register");
  const int before = server.times(command);
  questions.at(command)();
  ASSERT_TRUE(comes([&] { return server.times(command) > before; }));
  game.open("Game");
  EXPECT_FALSE(game.comes([&] { return d->pageState != pages::Game || game.findText("Update") || user->facebookConnected; }, 4));
}

TEST_F(AccountFlowThreads, TakesTheOverlayDownWithWhoAsked) {
  const auto& popups = PopupManager::getInstance()->openStack();
  const size_t before = popups.size();
  server.mute(9107);
  engine::Alive owner;
  ask(owner, 9107, {}, [](const Reply&) { ADD_FAILURE() << "it has gone"; }, {.overlay = true});
  game.step(5);
  EXPECT_EQ(popups.size(), before + 1);
  owner.end();
  game.step(2);
  EXPECT_EQ(popups.size(), before);
}

TEST_F(AccountFlowThreads, SaysOnlyThatAnotherDeviceTookOver) {
  server.mute(9107);
  bool ended = false;
  ask(app, 9107, {}, [&](const Reply& reply) { ended = refused(reply, "Info"); });
  server.push(102, "{}");
  ASSERT_TRUE(comes([&] { return ended; }));
  game.step(10);
  EXPECT_TRUE(game.findText("Logged on Another Device"));
  EXPECT_FALSE(game.findText("Connection Error"));
}
