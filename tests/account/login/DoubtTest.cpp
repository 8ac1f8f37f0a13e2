// The answer to a new name or password doesn't come, and nobody knows what the server has made of it.
#include "account/AccountPlay.h"
#include "account/login/Commands.h"
#include "account/login/Login.h"
#include "core/Commands.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "net/ServerSettings.h"
#include "net/servers/ServerManager.h"
#include "rooms/seasons/Api.h"
#include "rooms/seasons/Commands.h"
#include "scenes/home/Modes.h"

namespace {

struct InDoubt : testing::Test {
  // The server does the first thing that it is asked, but refuses or stays silent. Then it does nothing more until `recovered`.
  void ask(bool forName, bool silent = false) {
    server.meddler = [=, this, booked = false](int number, const auto& honest) mutable {
      if (recovered || (number != command::changeUsername && number != command::changePassword && number != command::profile))
        return honest();
      if (!std::exchange(booked, true)) honest();
      return silent ? standin::Answer{} : standin::refusal("Server is busy");
    };
    const Done told = [this](const Reply& reply) { heard = reply.ok ? "yes" : "no"; };
    forName ? renameAccount(app, "grace", told) : changePassword(app, "second", told);
  }
  bool knowsTheLogin(const std::string& name) const { return ada.name == name && user.username == name && user.password == ada.password; }

  FakeServer server;
  standin::Player& ada = server.player("ada");
  AccountPlay t{&server, {.pictures = false}};
  const UserSettings& user = *UserSettings::getInstance();
  bool recovered = false;
  std::string heard;
};

struct ForAWhile : InDoubt, testing::WithParamInterface<std::tuple<bool, bool>> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, ForAWhile, testing::Combine(testing::Bool(), testing::Bool()));

TEST_P(ForAWhile, HoldsNobodyForLongAndCostsNobodyHisAccount) {
  const auto [forName, silent] = GetParam();
  ask(forName, silent);
  EXPECT_TRUE(t.comes([&] { return !heard.empty(); }, 30.5f));
  EXPECT_EQ(heard, "no");
  EXPECT_FALSE(t.find("loading"));
  t.pass(15);
  recovered = true;
  EXPECT_TRUE(t.comes([&, name = forName ? "grace" : "ada"] { return knowsTheLogin(name); }, 30));
}

TEST_F(InDoubt, TheTitleSetsItRightWhileTheSessionLasts) {
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  delegate()->justLoggedIn = true;
  delegate()->page("Splash");
  t.pass(5);
  recovered = true;
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_TRUE(knowsTheLogin("grace"));
}

TEST_F(InDoubt, TheTitleKeepsTheSessionWhileTheServerIsBusy) {
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  delegate()->justLoggedIn = true;
  delegate()->page("Splash");
  t.dismiss("Please try again in a short while.");
  recovered = true;
  t.tap("Tap to play");
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_TRUE(knowsTheLogin("grace"));
}

struct SilentScreen : InDoubt, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, SilentScreen, testing::Bool());

TEST_P(SilentScreen, LeavesTheSessionToTheTitle) {
  const bool isStore = GetParam();
  const int listed = isStore ? command::powerUps : command::seasonLeagues;
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  server.mute(listed);
  isStore ? t.open("Store") : openSeasonRooms({});
  t.dismiss("The connection to the server was lost.");
  t.tap("Tap to play");
  server.mute(listed, false);
  recovered = true;
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_TRUE(knowsTheLogin("grace"));
}

TEST_F(InDoubt, WhoeverWouldEndTheSessionIsAskedToWait) {
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  const char* const wait = "Please try again in a short while.";
  openMode(Mode::offline);
  t.dismiss(wait);
  t.openSetting("Change Server");
  t.dismiss(wait);
  t.openSetting("My Account");
  t.tap("Logout");
  t.fill("Password", user.password);
  t.tap("submit");
  t.dismiss(wait);
  recovered = true;
  ASSERT_TRUE(t.comes([&] { return knowsTheLogin("grace"); }));
  t.tap("submit");
  EXPECT_TRUE(t.sees("Tap to play"));
  EXPECT_FALSE(user.loggedIn);
}

TEST_F(InDoubt, APasswordOfHisOwnKeepsNobodyFromOfflinePlay) {
  ask(false);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  openMode(Mode::offline);
  EXPECT_TRUE(t.comes([] { return delegate()->offline.load(); }));
}

struct OwnPassword : InDoubt, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, OwnPassword, testing::Bool());

TEST_P(OwnPassword, HoldsNobodyAtTheTitleAndIsHisToType) {
  const bool isLoginBusy = GetParam();
  ask(false);
  ASSERT_TRUE(t.hears(command::changePassword, 2));
  if (isLoginBusy) server.refuse(command::login, "Server is busy");
  delegate()->justLoggedIn = true;
  delegate()->page("Splash");
  if (isLoginBusy) {
    t.dismiss("You can continue playing offline");
    server.answer(command::login, {});
    EXPECT_FALSE(t.headHome(&server, "ada", 5));
  }
  ASSERT_TRUE(t.sees("Auto login failed."));
  recovered = true;
  t.pass(11);  // meanwhile the game must not set the old password again
  t.dismiss("Auto login failed.");
  t.tap("Log In");
  t.fill("Username", "ada");
  t.fill("Password", "second");
  t.tap("Sign In");
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_TRUE(knowsTheLogin("ada"));
}

struct SecondTry : InDoubt, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, SecondTry, testing::Bool());

TEST_P(SecondTry, LeavesNothingOfTheFirstInDoubt) {
  const bool isRefused = GetParam();
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  heard.clear();
  const Done told = [this](const Reply& reply) { heard = reply.ok ? "yes" : "no"; };
  if (isRefused) server.refuse(command::changeUsername, "That name is taken.");
  isRefused ? renameAccount(app, "bob", told) : changePassword(app, "third", told);
  t.pass(5);
  recovered = true;
  EXPECT_TRUE(t.comes([&] { return !heard.empty() && knowsTheLogin("grace"); }, 30));
}

struct NextLogin : InDoubt, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, NextLogin, testing::Bool());

TEST_P(NextLogin, BeginsAnewUnderTheNameThatWasAskedFor) {
  const bool hasAccount = GetParam();
  robotWinsInARow() = 4;
  server.refuse(command::changeUsername, "Server is busy");
  server.refuse(command::changePassword, "Server is busy");
  renameAccount(app, "grace", {});
  ASSERT_TRUE(t.hears(command::changePassword));
  t.open("Register");
  if (hasAccount) server.addPlayer("grace", "Kx7Pq2");
  t.tap(hasAccount ? "Log In" : "New Player");
  t.fill("Username", "grace");
  if (hasAccount) t.fill("Password", "Kx7Pq2");
  t.tap(hasAccount ? "Sign In" : "Okay");
  for (int start = 0; start < 2; ++start) {
    ASSERT_TRUE(t.arrivesOn(pages::Modes)) << start;
    EXPECT_EQ(user.getUserID(), server.player("grace").idText());
    EXPECT_EQ(robotWinsInARow(), 0);
    EXPECT_EQ(ada.name, "ada");
    t.logIn(server);
  }
}

struct Namesake : InDoubt, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, Namesake, testing::Bool());

TEST_P(Namesake, IsNotTakenForThePlayerWhoWasRenamedUnheard) {
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  ada.password = user.password;
  t.playOffline();  // where nobody has an id
  ServerManager::getInstance()->chooseServer("other.example", FakeServer::port);
  recovered = true;
  server.addPlayer("ada", user.password);
  if (GetParam()) {  // his profile stays away
    server.refuse(command::profile);
    EXPECT_FALSE(t.headHome(&server, "ada", 5));
    t.dismiss("Server Maintenance");
    server.answer(command::profile, {});
  }
  t.logIn(server);
  EXPECT_EQ(user.getUserID(), ada.idText());
  EXPECT_TRUE(knowsTheLogin("grace"));
}

TEST_F(InDoubt, WhoeverLogsInNextKeepsHisPassword) {
  server.addPlayer("bob", "Kx7Pq2");
  ask(false);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  t.open("Register");
  t.tap("Log In");
  t.fill("Username", "bob");
  t.fill("Password", "Kx7Pq2");
  server.delay(command::login, 12);
  t.tap("Sign In");
  recovered = true;
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_EQ(server.player("bob").password, "Kx7Pq2");
}

TEST_F(InDoubt, AnotherServerHearsNothingOfIt) {
  ask(false);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  FakeServer other;
  t.logIn(other, "bob");
  EXPECT_EQ(other.times(command::changePassword), 0);
}

TEST_F(InDoubt, ANewSessionHearsNothingOfIt) {
  ask(false);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  recovered = true;
  ada.password = user.password;
  server.mute(command::changePassword);  // as a server may do before the login
  ServerManager::getInstance()->backToServerList();
  ASSERT_TRUE(t.arrivesOn(pages::Splash));
  const int before = server.times(command::changePassword);
  t.logIn(server);
  EXPECT_EQ(server.times(command::changePassword), before);
}

struct UnheardName : InDoubt, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(InDoubt, UnheardName, testing::Values("nothing", "past", "password", "name"),
                         [](auto& info) { return info.param; });

TEST_P(UnheardName, IsPaidOnceWhateverIsKnownOfIt) {
  const std::string known = GetParam();
  if (known == "past") {  // a slow profile, from before the new name
    server.delay(command::profile, 5);
    GameManager::fetchProfileData();
    ASSERT_TRUE(t.hears(command::profile, server.times(command::profile) + 1));
  }
  ask(true);
  ASSERT_TRUE(t.comes([&] { return !heard.empty(); }));
  recovered = true;
  if (known == "password") {  // only the password is set right, because the profile is refused
    server.refuse(command::profile, "Server is busy");
    ASSERT_TRUE(t.hears(command::profile, server.times(command::profile) + 1));
  } else if (known == "name") {
    ASSERT_TRUE(t.comes([&] { return knowsTheLogin("grace"); }));
  }
  heard.clear();
  const standin::Money left = ada.money();
  renameAccount(app, "grace", [this](const Reply& reply) { heard = reply.ok ? "yes" : "no"; });
  t.pass(3);
  server.answer(command::profile, {});
  EXPECT_TRUE(t.comes([&] { return heard == "yes"; }));
  EXPECT_EQ(server.times(command::changeUsername), 1);
  EXPECT_EQ(ada.money(), left);
}

// Older versions stored the names that were asked for, but no account id.
TEST_F(InDoubt, AnOlderDeviceFindsItsAccount) {
  Stored<std::string>("renaming/" + chosenServer() + "/ada") = "ida\ngrace";
  Stored<std::string>("accountId").erase();
  ada.name = "grace";
  server.addPlayer("ada", ada.password);
  t.logIn(server);
  EXPECT_TRUE(knowsTheLogin("grace"));
}

}  // namespace
