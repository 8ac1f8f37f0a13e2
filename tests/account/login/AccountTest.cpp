#include <filesystem>

#include "account/AccountPlay.h"
#include "account/links/Api.h"
#include "account/login/Commands.h"
#include "core/Commands.h"
#include "core/GameManager.h"
#include "engine/Files.h"
#include "net/ServerSettings.h"

namespace {

struct OwnAccount : testing::Test {
  // The next start would log in as `name`, with the password that the server knows.
  void expectStoredLoginWorks(const std::string& name) {
    UserSettings::getInstance()->loadLogin();
    EXPECT_EQ(ada.name, name);
    EXPECT_EQ(UserSettings::getInstance()->username, name);
    EXPECT_EQ(UserSettings::getInstance()->password, ada.password);
  }
  void expectInNoFile(const std::string& secret) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(engine::saveFolder()))
      EXPECT_EQ(engine::readPath(file.path()).find(secret), std::string::npos) << file.path();
  }
  void typePassword(const std::string& password) {
    t.openSetting("My Account");
    t.tap("Change Password");
    t.fill("New password", password);
  }
  void askForName(const std::string& name) {
    t.openSetting("Change Username");
    t.fill("New Username", name);
    t.tap("submit");
  }
  void sayYes() {
    ASSERT_TRUE(t.sees("Are you sure?"));
    t.tap("Yes");
  }

  FakeServer server;
  standin::Player& ada = server.player("ada");
  AccountPlay t{&server, {.pictures = false}};
};

TEST_F(OwnAccount, ANewPasswordOpensTheWayOutAndInAgain) {
  const std::string password = R"(Qu"o\te7.,ß,)" + std::string(50, 'x');
  typePassword(password + "more than a field takes");
  server.refuse(command::changePassword, "Too easy.");
  t.tap("submit");
  t.dismiss("Too easy.");
  expectStoredLoginWorks("ada");
  server.answer(command::changePassword, {});
  t.tap("submit");
  t.dismiss("Your password is changed");
  EXPECT_EQ(ada.password, password);
  expectStoredLoginWorks("ada");
  expectInNoFile(password);

  t.tap("My Account");
  t.tap("Logout");
  EXPECT_FALSE(t.findText("Username:"));
  t.fill("Password", toLower(password));
  t.tap("submit");
  t.dismiss("does not match");
  t.back();
  t.tap("Logout");
  t.fillByLetters("Password", password);
  t.tap("submit");
  ASSERT_TRUE(t.sees("Tap to play"));
  EXPECT_FALSE(UserSettings::getInstance()->loggedIn);

  t.logInByHand("ada", password);
}

TEST_F(OwnAccount, APasswordThatAnOlderVersionCutWorksAsItIsRemembered) {
  const std::string remembered = "fenerbahçe1907şampiyon", stored = "fenerbahçe1907ş";
  ada.password = stored;
  UserSettings::getInstance()->setLoggedIn(true, "ada", stored);
  t.openSetting("My Account");
  t.tap("Logout");
  t.fillByLetters("Password", remembered);
  t.tap("submit");
  ASSERT_TRUE(t.sees("Tap to play"));
  t.logInByHand("ada", remembered);
  expectStoredLoginWorks("ada");
}

TEST_F(OwnAccount, ANewPasswordLeavesTheNameAsTheProfileWritesIt) {
  ada.name = "Ada";
  GameManager::fetchProfileData();
  ASSERT_TRUE(t.comes([] { return UserSettings::getInstance()->getUsername() == "Ada"; }));
  typePassword("second");
  t.tap("submit");
  t.dismiss("Your password is changed");
  t.tap("My Account");
  EXPECT_TRUE(t.findText("Ada"));
}

TEST_F(OwnAccount, APasswordIsStoredWhenTheLineBreaksAndThePageGoes) {
  typePassword("second");
  server.mute(command::changePassword);
  t.tap("submit");
  ASSERT_TRUE(t.comes([&] { return server.times(command::changePassword) == 1; }));
  t.open("Menu");
  server.mute(command::changePassword, false);
  server.drop();
  EXPECT_TRUE(t.comes([] { return UserSettings::getInstance()->password == "second"; }));
  expectStoredLoginWorks("ada");
}

TEST_F(OwnAccount, APasswordWhoseReplyIsLostLeavesALoginThatWorks) {
  server.meddler = [replies = 0](int command, const auto& honest) mutable {
    const standin::Answer answer = honest();
    return command == command::changePassword && ++replies == 1 ? standin::Answer{} : answer;
  };
  typePassword("second");
  t.tap("submit");
  t.dismiss("Connection Error");
  expectStoredLoginWorks("ada");
  t.tap("submit");
  t.dismiss("Your password is changed");
  EXPECT_EQ(ada.password, "second");
  expectStoredLoginWorks("ada");
}

TEST_F(OwnAccount, ANewNameIsPaidOnceAndLogsInAgain) {
  server.player("bob");
  askForName("bob");
  sayYes();
  t.dismiss("That name is taken.");
  expectStoredLoginWorks("ada");
  t.back();

  askForName("grace");
  sayYes();
  t.dismiss("Username has changed.");
  ASSERT_TRUE(t.comes([&] { return server.times(command::login) == 2; }));
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  expectStoredLoginWorks("grace");
  expectInNoFile(ada.password);
  EXPECT_EQ(UserSettings::getInstance()->getDiamond(), 150);

  for (const bool inGold : {false, true}) {
    delegate()->numbers["usernameChangeGold"] = inGold;
    UserSettings::getInstance()->setDiamond(inGold ? 50 : 49);
    UserSettings::getInstance()->setGold(inGold ? 49 : 50);
    t.closeAll();
    askForName("ida");
    EXPECT_TRUE(t.sees(inGold ? "enough gold to change" : "enough diamond to change"));
  }
  EXPECT_EQ(server.times(command::changeUsername), 2);
}

TEST_F(OwnAccount, ALongNameWithCapitalsIsCutAndOpensTheSameAccount) {
  for (const char* typed : {"GraceWithAVeryLongName", "GRACEWithAV"}) {
    askForName(typed);
    sayYes();
    t.dismiss("Username has changed.");
    t.step(10);
    ASSERT_TRUE(t.arrivesOn(pages::Modes));
  }
  expectStoredLoginWorks("GRACEWithAV");
  GameManager::loggedOut();
  t.logInByHand("GRACEWithAV", ada.password);
  EXPECT_EQ(server.world.players.size(), 1u);
}

TEST_F(OwnAccount, ANewNameIsStoredWhenItsPopupIsGone) {
  askForName("grace");
  server.delay(command::changeUsername, 3);
  sayYes();
  t.open("Menu");
  EXPECT_TRUE(t.comes([&] { return ada.name == "grace" && UserSettings::getInstance()->password == ada.password; }));
  expectStoredLoginWorks("grace");
}

TEST_F(OwnAccount, NoSecretIsLoggedStoredReportedOrSentInTheClear) {
  std::string sent;
  server.wiretap = [&](std::string_view bytes) { sent += bytes; };
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  std::vector<std::string> secrets{serverSettings().key, ada.password, "typed-by-ada", "token-of-ada"};
  [&] {
    FacebookManager::getInstance()->connectToFacebook(true, [] {});
    platform::activity().raise("connectedToFacebook", true, "token-of-ada", "17", "Ada L", "");
    ASSERT_TRUE(
        t.comes([] { return FacebookManager::getInstance()->facebookConnected && UserSettings::getInstance()->facebookConnected; }));
    askForName("grace");
    sayYes();
    t.dismiss("Username has changed.");
    secrets.push_back(ada.password);
    ASSERT_TRUE(t.comes([&] { return server.times(command::login) == 2; }) && t.arrivesOn(pages::Modes));
    typePassword("typed-by-ada");
    t.tap("submit");
    t.dismiss("Your password is changed");
    GameManager::loggedOut();
    t.logInByHand("grace", "typed-by-ada");
  }();
  std::string told = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
  ASSERT_FALSE(HasFailure()) << told;
  for (const platform::Call& call : platform::activity().calls)
    for (const platform::Value& value : call.args)
      if (const auto* text = std::get_if<std::string>(&value)) told += *text;

  EXPECT_NE(sent.find("reqtype"), std::string::npos) << "the tap hears what is plain";
  for (const std::string& secret : secrets) {
    SCOPED_TRACE(secret);
    EXPECT_EQ(sent.find(secret), std::string::npos);
    EXPECT_EQ(told.find(secret), std::string::npos);
    expectInNoFile(secret);
  }
}

TEST_F(OwnAccount, ABusyServerIsAskedAgainUntilTheLoginWorks) {
  int busy = 0;
  server.meddler = [&](int command, const auto& honest) {
    const bool password = command == command::changePassword;
    if (!password && command != command::changeUsername) return honest();
    if (password && ++busy < 10) return standin::refusal("Server is busy");
    const standin::Answer answer = honest();
    return password ? answer : standin::refusal("Server is busy");  // though it has renamed the account
  };
  askForName("grace");
  sayYes();
  t.dismiss("Username has changed.");
  expectStoredLoginWorks("grace");
}

// Match servers refuse the old name, so the game has to know the new one before its next start.
TEST_F(OwnAccount, ANameThatCameUnheardIsKnownFromTheNextProfile) {
  bool busy = true;
  server.meddler = [&](int command, const auto& honest) {
    const bool told = !busy || (command != command::changeUsername && command != command::profile);
    const standin::Answer answer = honest();
    return told ? answer : standin::refusal("Server is busy");
  };
  askForName("grace");
  sayYes();
  t.dismiss("Server is busy");
  EXPECT_EQ(UserSettings::getInstance()->username, "ada");
  busy = false;
  GameManager::fetchProfileData();
  EXPECT_TRUE(t.comes([] { return UserSettings::getInstance()->username == "grace"; }));
  expectStoredLoginWorks("grace");
}

// Others may begin a match at any moment.
TEST_F(OwnAccount, NoMatchIsCoveredWhileALoginInDoubtIsSetRight) {
  server.mute(command::changePassword);
  typePassword("second");
  t.tap("submit");
  ASSERT_TRUE(t.comes([&] { return server.times(command::changePassword) == 1; }));
  launchMatch({.stakeMatch = true});
  ASSERT_TRUE(t.comes([&] { return server.times(command::changePassword) == 2; }, 40));
  ASSERT_EQ(delegate()->pageState, pages::Game);
  t.step(2);
  EXPECT_FALSE(t.find("loading"));
}

struct LostRenameReply : OwnAccount, testing::WithParamInterface<std::tuple<bool, bool>> {};

TEST_P(LostRenameReply, LeavesALoginThatWorks) {
  const auto [renamed, lineBreaks] = GetParam();
  server.meddler = [renamed = renamed](int command, const auto& honest) {
    if (command != command::changeUsername) return honest();
    if (renamed) honest();
    return standin::Answer{};
  };
  askForName("grace");
  sayYes();
  ASSERT_TRUE(t.comes([&] { return server.times(command::changeUsername) == 1; }));
  if (lineBreaks) server.drop();
  EXPECT_TRUE(t.sees(renamed ? "Username has changed." : "Connection Error"));
  expectStoredLoginWorks(renamed ? "grace" : "ada");
  EXPECT_EQ(server.times(command::changeUsername), 1);
}
INSTANTIATE_TEST_SUITE_P(, LostRenameReply, testing::Combine(testing::Bool(), testing::Bool()));

TEST(OfflineAccount, TheNameIsFreeAndTheAccountOutOfReach) {
  AccountPlay t(nullptr, {.pictures = false});
  delegate()->numbers["usernameChangePrice"] = 1'000'000;
  t.openSetting("My Account");
  EXPECT_FALSE(t.findText("Username:"));
  t.openSetting("Change Username");
  t.tap("submit");
  EXPECT_FALSE(t.findText("Are you sure?"));
  t.fill("New Username", "grace");
  t.tap("submit");
  t.tap("Yes");
  t.dismiss("Username has changed.");
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  t.playOffline();
  EXPECT_EQ(UserSettings::getInstance()->getUsername(), "grace");
}

}  // namespace
