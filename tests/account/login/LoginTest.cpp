#include "Startup.h"
#include "core/GameManager.h"
#include "platform/Activity.h"

namespace {

constexpr int backKey = 6, backspace = 7;

struct Account : Startup {
  Account() {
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

TEST_F(Account, LogsInWithTheNameInSmallLetters) {
  logIn("ADA", "Secret7");
  ASSERT_TRUE(arrive("Modes"));
  EXPECT_EQ(UserSettings::getInstance()->username, "ada");
  EXPECT_EQ(UserSettings::getInstance()->password, "Secret7");
}

TEST_F(Account, SaysWhyALoginFailsAndLetsTryAgain) {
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
  dismiss("could not be established");

  server.drop();
  server.refusing = true;
  EXPECT_TRUE(see("Connection Lost"));
}

TEST_F(Account, GivesUpOnAServerThatHangsUp) {
  server.refusing = true;
  logIn("ada", "Secret7");
  EXPECT_TRUE(t->until([&] { return t->findText("Connection Error"); }, 60));
  tap("Try Again");
  EXPECT_TRUE(see("Tap to play"));
}

TEST_F(Account, SignsUpWithWhatOtherNetworksKnow) {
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

  press(backKey);  // there is no way back but a name
  t->tap(t->findText("cagrisahino"));
  for (int i = 0; i < 11; ++i) press(backspace);
  t->type("\n");
  t->step(10);
  tap("Okay");
  dismiss("Please enter a username.");

  server.mute(101);
  type("Username", "Abcdefghijklmnop");
  tap("Okay");
  ASSERT_TRUE(soon([&] { return server.times(101) == 2; }));
  t->until([&] { return t->findText("Connection Error"); }, 20);
  dismiss("could not be established");
  EXPECT_TRUE(t->findText("Abcdefghijk"));
  EXPECT_FALSE(t->findText("Abcdefghijkl"));
}

}  // namespace
