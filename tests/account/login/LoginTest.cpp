#include "Startup.h"
#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "engine/Keys.h"
#include "net/SocketTCP.h"
#include "platform/Activity.h"

namespace {

struct AccountThreads : StartupAtServer {
  AccountThreads() { enter(); }
  void logIn(const std::string& name, const std::string& password) {
    tap("Log In");
    fill("Username", name);
    fill("Password", password);
    tap("Sign In");
  }
};

TEST_F(AccountThreads, LogsInWithTheNameInSmallLetters) {
  logIn("ADA", "Secret7");
  ASSERT_TRUE(arrivesOn(pages::Modes));
  EXPECT_EQ(UserSettings::getInstance()->username, "ada");
  EXPECT_EQ(UserSettings::getInstance()->password, "Secret7");
}

TEST_F(AccountThreads, LogsInAtTheReturnKeyOfADesktop) {
  engine::keyboardOnScreen = false;
  tap("Log In");
  fill("Username", "ada");
  fill("Password", "Secret7");
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(AccountThreads, SignsUpAtTheReturnKeyOfADesktop) {
  engine::keyboardOnScreen = false;
  server.refuse(101, "That name is taken.");
  tap("New Player");
  fill("Username", "bob");
  dismiss("That name is taken.");
  EXPECT_EQ(server.times(101), 1);
  server.answer(101, {});
  fill("bob", "by");
  EXPECT_TRUE(arrivesOn(pages::Modes));
  EXPECT_EQ(UserSettings::getInstance()->username, "bobby");
}

TEST_F(AccountThreads, SaysWhyALoginFailsAndLetsTryAgain) {
  logIn("ada", "secret7");
  dismiss("Wrong password.");
  EXPECT_TRUE(findText("•••••••"));
  EXPECT_EQ(server.times(100), 1);

  server.answer(100, [](const Json&) { return R"({"status":"error","error":"SERVER is full"})"; });
  tap("Sign In");
  dismiss("Please try again in a short while.");

  server.mute(100);
  tap("Sign In");
  ASSERT_TRUE(comes([&] { return server.times(100) == 3; }));
  until([&] { return findText("Connection Error"); }, 20);
  EXPECT_FALSE(delegate()->mainSocket->connected());
  tap("Okay");
  EXPECT_TRUE(sees("Play Offline"));
}

TEST_F(AccountThreads, GivesUpOnAServerThatHangsUp) {
  server.refusing = true;
  logIn("ada", "Secret7");
  EXPECT_TRUE(until([&] { return findText("Connection Error"); }, 60));
  tap("Try Again");
  EXPECT_TRUE(sees("Tap to play"));
}

TEST_F(AccountThreads, HoldsTheScreenThoughAnotherWaitEnds) {
  ASSERT_TRUE(sees("Log In"));
  FacebookManager::getInstance()->connectToFacebook(FacebookManager::withoutFriends);
  ASSERT_TRUE(until([&] { return !find("loading"); }, 31)) << "the player may go on though it is silent";
  server.refusing = true;
  logIn("ada", "Secret7");
  ASSERT_TRUE(find("loading"));
  platform::activity().raise("connectedToFacebook", false, "", "", "", "");
  ASSERT_TRUE(sees("failed or canceled"));
  EXPECT_TRUE(find("loading"));
}

TEST_F(AccountThreads, SignsUpWithWhatOtherNetworksKnow) {
  auto& d = *delegate();
  d.facebookName = "Çağrı Şahin Öz";
  d.facebookToken = "token";
  d.facebookId = "17";
  platform::activity().answer("getCountryCode", [](auto&) { return "TR"; });
  std::string heard;
  server.answer(101, [&](const Json& body) {
    heard = body.dump();
    return R"({"status":"error","error":"That name is taken."})";
  });
  GameManager::showRegisterDialog(true);
  ASSERT_TRUE(sees("cagrisahino"));
  tap("Okay");
  dismiss("That name is taken.");
  EXPECT_EQ(heard, R"({"username":"cagrisahino","token":"token","facebookid":"17","facebookname":"Çağrı Şahin Öz","country":"TR"})");

  back();  // has no effect: only a name closes this popup
  tap("cagrisahino");
  for (int i = 0; i < 11; ++i) {
    key(engine::keycode::backspace, true);
    key(engine::keycode::backspace, false);
    step();
  }
  type("\n");
  step(10);
  tap("Okay");
  dismiss("Please enter a username.");

  UserSettings::getInstance()->setSelectedCountry("AZ");
  GameServicesManager::getInstance()->gameServicesId = "g1";
  server.mute(101);
  fill("Username", "Abcdefghijklmnop");
  tap("Okay");
  ASSERT_TRUE(comes([&] { return server.times(101) == 2; }));
  EXPECT_EQ(server.latest(101).text("country"), "AZ");
  EXPECT_EQ(server.latest(101).text("gameServicesId"), "g1");
  EXPECT_TRUE(findText("Abcdefghijk"));
  EXPECT_FALSE(findText("Abcdefghijkl"));
  EXPECT_FALSE(until([&] { return findText("Connection Error"); }, 30)) << "nobody else could give the password";
  until([&] { return findText("Connection Error"); }, 35);
  tap("Okay");
  EXPECT_TRUE(sees("Play Offline"));
}

TEST_F(AccountThreads, ShowsANewPasswordThatCannotBeStored) {
  engine::writeFile("secrets", "in the way of the folder");
  server.addPlayer("grace", "Kx7Pq2");
  server.answer(101, [](const Json&) { return R"({"status":"ok","username":"grace","password":"Kx7Pq2"})"; });
  tap("New Player");
  fill("Username", "Grace");
  tap("Okay");
  ASSERT_TRUE(sees("Kx7Pq2"));
  keepPicture("password-not-stored");
  tap("Okay");
  EXPECT_TRUE(arrivesOn(pages::Modes));
  UserSettings::getInstance()->loadLogin();  // as the server list does
  EXPECT_TRUE(UserSettings::getInstance()->passwordMatches("Kx7Pq2"));
}

TEST(SignUp, TiesAnAccountToTheGameServicesOnlyWithConsent) {
  FakeServer server;
  Startup t(server);
  Stored<bool>("firstshownmenu") = false;  // no longer the first visit, which would ask by itself
  t.enter();
  t.tap("New Player");
  server.refuse(101, "That name is taken.");
  for (bool granted : {false, true}) {
    UserConsentManager::getInstance()->setPermissionState(granted);
    GameServicesManager::getInstance()->loggedInCallback("g1", "Ada");  // as at every start
    t.fill("Username", "grace");
    t.tap("Okay");
    t.dismiss("That name is taken.");
    EXPECT_EQ(server.latest(101).text("gameServicesId"), granted ? "g1" : "");
  }
}

}  // namespace
