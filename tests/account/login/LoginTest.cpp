#include "Startup.h"
#include "account/Api.h"
#include "core/GameManager.h"
#include "engine/Files.h"
#include "engine/Keys.h"
#include "net/SocketTCP.h"
#include "platform/Activity.h"

namespace {

struct AccountThreads : Startup {
  AccountThreads() {
    begin();
    connect();
    tapTitle();
  }
  void type(const std::string& into, const std::string& text) {
    t->tap(t->findText(into));
    t->type(text);
    t->type("\n");
    t->step(10);
  }
  void logIn(const std::string& name, const std::string& password) {
    tap("Log In");
    ASSERT_TRUE(see("Sign In"));
    type("Username", name);
    type("Password", password);
    tap("Sign In");
  }
  void press(int key) {
    t->key(key, true);
    t->key(key, false);
    t->step();
  }
  void dismiss(const std::string& message) {
    ASSERT_TRUE(see(message)) << message;
    tap("Okay");
    EXPECT_FALSE(t->findText(message));
  }
};

TEST_F(AccountThreads, LogsInWithTheNameInSmallLetters) {
  logIn("ADA", "Secret7");
  ASSERT_TRUE(arrive("Modes"));
  EXPECT_EQ(UserSettings::getInstance()->username, "ada");
  EXPECT_EQ(UserSettings::getInstance()->password, "Secret7");
}

TEST_F(AccountThreads, SaysWhyALoginFailsAndLetsTryAgain) {
  logIn("ada", "secret7");
  dismiss("Wrong password.");
  EXPECT_EQ(server.times(100), 1);

  server.answer(100, [](const Json&) { return R"({"status":"error","error":"SERVER is full"})"; });
  tap("Sign In");
  dismiss("Please try again in a short while.");

  server.mute(100);
  tap("Sign In");
  ASSERT_TRUE(soon([&] { return server.times(100) == 3; }));
  t->until([&] { return t->findText("Connection Error"); }, 20);
  EXPECT_FALSE(delegate()->mainSocket->connected());
  tap("Okay");
  EXPECT_TRUE(see("Play Offline"));
}

TEST_F(AccountThreads, GivesUpOnAServerThatHangsUp) {
  server.refusing = true;
  logIn("ada", "Secret7");
  EXPECT_TRUE(t->until([&] { return t->findText("Connection Error"); }, 60));
  tap("Try Again");
  EXPECT_TRUE(see("Tap to play"));
}

TEST_F(AccountThreads, HoldsTheScreenThoughAnotherWaitEnds) {
  ASSERT_TRUE(see("Log In"));
  FacebookManager::getInstance()->connectToFacebook(FacebookManager::withoutFriends);
  ASSERT_TRUE(t->until([&] { return !t->find("loading"); }, 31)) << "the player may go on though it is silent";
  server.refusing = true;
  logIn("ada", "Secret7");
  ASSERT_TRUE(t->find("loading"));
  platform::activity().raise("connectedToFacebook", false, "", "", "", "");
  ASSERT_TRUE(see("failed or canceled"));
  EXPECT_TRUE(t->find("loading"));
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
  ASSERT_TRUE(see("cagrisahino"));
  tap("Okay");
  dismiss("That name is taken.");
  EXPECT_EQ(heard, R"({"username":"cagrisahino","token":"token","facebookid":"17","facebookname":"Çağrı Şahin Öz","country":"TR"})");

  press(engine::keycode::back);  // there is no way back but a name
  t->tap(t->findText("cagrisahino"));
  for (int i = 0; i < 11; ++i) press(engine::keycode::backspace);
  t->type("\n");
  t->step(10);
  tap("Okay");
  dismiss("Please enter a username.");

  UserSettings::getInstance()->setSelectedCountry("AZ");
  GameServicesManager::getInstance()->gameServicesId = "g1";
  server.mute(101);
  type("Username", "Abcdefghijklmnop");
  tap("Okay");
  ASSERT_TRUE(soon([&] { return server.times(101) == 2; }));
  EXPECT_EQ(server.latest(101).text("country"), "AZ");
  EXPECT_EQ(server.latest(101).text("gameServicesId"), "g1");
  EXPECT_TRUE(t->findText("Abcdefghijk"));
  EXPECT_FALSE(t->findText("Abcdefghijkl"));
  EXPECT_FALSE(t->until([&] { return t->findText("Connection Error"); }, 30)) << "nobody else could give the password";
  t->until([&] { return t->findText("Connection Error"); }, 35);
  tap("Okay");
  EXPECT_TRUE(see("Play Offline"));
}

TEST_F(AccountThreads, ShowsANewPasswordThatCannotBeStored) {
  engine::writeFile("secrets", "in the way of the folder");
  server.addPlayer("grace", "Kx7Pq2");
  server.answer(101, [](const Json&) { return R"({"status":"ok","username":"grace","password":"Kx7Pq2"})"; });
  tap("New Player");
  ASSERT_TRUE(see("Enter Your Username"));
  t->tap({.5_w, .48_h});
  t->type("Grace\n");
  tap("Okay");
  ASSERT_TRUE(see("Kx7Pq2"));
  shot("password-not-stored");
  tap("Okay");
  EXPECT_TRUE(arrive("Modes"));
  UserSettings::getInstance()->loadLogin();  // as the server list does
  EXPECT_TRUE(UserSettings::getInstance()->passwordMatches("Kx7Pq2"));
}

}  // namespace
