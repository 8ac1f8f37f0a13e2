#include "Mixer.h"
#include "account/AccountPlay.h"
#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "account/links/Commands.h"
#include "account/links/PopupGameServices.h"
#include "account/login/Api.h"
#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "net/Session.h"
#include "ui/popups/PopupManager.h"

namespace {

struct Links : testing::Test {
  Links() {
    platform::answerAsDesktop();
    UserConsentManager::getInstance()->setPermissionState(true);
  }
  static void activityAnswers(const char* method, Fn outcome) {
    platform::activity().answer(method, [outcome](const platform::Call&) {
      outcome();
      return platform::Value{};
    });
  }
  static void facebookAgrees() {
    activityAnswers("connectToFacebook", [] { platform::activity().raise("connectedToFacebook", true, "token7", "17", "Grace H", ""); });
  }
  void leaveAccount() {
    GameManager::loggedOut();
    t.tap("Tap to play");
    ASSERT_TRUE(t.arrivesOn(pages::Register));
  }
  void linkBob(const Body& link) { server.as("bob").ask(command::linkAccount, link); }

  FakeServer server;
  AccountPlay t{&server, {.pictures = false}};
  FacebookManager& facebook = *FacebookManager::getInstance();
  GameServicesManager& services = *GameServicesManager::getInstance();
};

TEST_F(Links, TheRewardComesAtTheSecondTryAndOnlyOnce) {
  linkBob({{"token", "token7"}});
  GameManager::showFacebookPopup(false);
  ASSERT_TRUE(t.sees("Earn 1.500 Gold"));
  t.tap("connect");
  t.dismiss("failed or canceled");
  facebookAgrees();
  t.tap("connect");
  t.dismiss("You earned 1.500 gold! Your Facebook account is unlinked");
  EXPECT_FALSE(t.find("connect"));
  EXPECT_TRUE(t.comes([] { return UserSettings::getInstance()->getGold() == 6500; }));
  EXPECT_EQ(server.latest(command::linkAccount).dump(), R"({"token":"token7","facebookid":"17","facebookname":"Grace H"})");

  delegate()->numbers["facebookInvite"] = 0;
  GameManager::showFacebookPopup(false);
  t.tap("Connect Again");
  t.dismiss("You have connected your Facebook account.");
  EXPECT_TRUE(t.find("connect"));
  EXPECT_EQ(t.told("connectToFacebook"), (Texts{"1", "1", "3"}));
}

TEST_F(Links, TheMusicIsHushedForTheLoginAndComesBackAsItWas) {
  activityAnswers("connectToFacebook", [] {});
  AudioManager::getInstance()->setVolume(.4f);
  ASSERT_TRUE(t.comes([] { return loudness() > 0; }));
  t.step(120);
  const int before = loudness();
  const Fn endings[] = {[] { platform::activity().raise("connectedToFacebook", false, "", "", "", ""); },
                        [] { PopupManager::getInstance()->closeAllPopups(delegate()->pageState); }};
  for (const Fn& end : endings) {
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
    openFacebookReward(false, 1500);
    t.tap("connect");
    EXPECT_EQ(loudness(), 0);
    end();
    EXPECT_TRUE(t.comes([&] { return loudness() == before; }, 1));
  }
}

TEST_F(Links, KeepTheScreenUntilTheirOwnEnd) {
  activityAnswers("connectToFacebook", [] {});
  openFacebookReward(false, 1500);
  t.tap("connect");
  platform::activity().raise("sharePhotoDone");  // of a picture that was shared before
  t.step(10);
  EXPECT_TRUE(t.find("loading")) << "waits for Facebook";
  platform::activity().raise("connectedToFacebook", true, "token7", "17", "Grace H", "");
  t.step(10);
  platform::activity().raise("sharePhotoDone");
  t.step(10);
  EXPECT_TRUE(t.find("loading")) << "waits for the server";
  t.dismiss("You earned 1.500 gold!");
}

TEST_F(Links, WhoWaitsForALinkHearsOfItOnce) {
  int heard = 0;
  facebook.connectToFacebook(true, [&] { ++heard; });
  t.dismiss("failed or canceled");
  facebookAgrees();
  server.refuse(command::linkAccount);
  facebook.connectToFacebook(true, [&] { ++heard; });
  t.dismiss("failed or canceled");
  EXPECT_FALSE(facebook.facebookConnected);
  server.answer(command::linkAccount, {});
  platform::activity().raise("connectedToFacebook", true, "token7", "17", "Grace H", "");
  EXPECT_TRUE(t.comes([&] { return facebook.facebookConnected; }));
  EXPECT_EQ(heard, 1);
  leaveAccount();
  EXPECT_FALSE(facebook.facebookConnected);
}

TEST_F(Links, AnOutcomeCoversNoMatchThatHasBegun) {
  activityAnswers("connectToFacebook", [] {});
  facebook.connectToFacebook(true, [] {});
  server.mute(Session::JoinMatch);  // the match page stays, waiting to be let in
  launchMatch({.params = {{"iid", "m1"}, {"serverip", server.address()}, {"serverport", "1433"}}, .multiplayerMatch = true});
  ASSERT_TRUE(t.arrivesOn(pages::Game));
  platform::activity().raise("connectedToFacebook", false, "", "", "", "");
  t.step(30);
  EXPECT_FALSE(t.findText("failed or canceled"));
  server.delay(command::linkAccount, 1);
  platform::activity().raise("connectedToFacebook", true, "token7", "17", "Grace H", "");
  ASSERT_TRUE(t.comes([&] { return server.times(command::linkAccount) == 1; }));
  EXPECT_FALSE(t.find("loading"));
  EXPECT_TRUE(t.comes([&] { return facebook.facebookConnected; }));
}

TEST_F(Links, AnOutcomeForAnAccountThatWasLeftOpensNothing) {
  activityAnswers("connectToFacebook", [] {});
  const Fn askers[] = {[&] { facebook.connectToFacebook(true, [] { FAIL(); }); },
                       [&] { facebook.connectToFacebook(FacebookManager::withoutInvite); }};
  for (const Fn& ask : askers) {
    t.logIn(server);
    ask();
    leaveAccount();
    for (const bool agreed : {false, true}) {
      platform::activity().raise("connectedToFacebook", agreed, "token7", "17", "Grace H", "");
      t.step(60);
      EXPECT_FALSE(t.findText("Enter Your Username") || t.findText("failed or canceled"));
    }
  }
}

// This happens if the phone has ended the game that had asked.
TEST_F(Links, AnOutcomeThatNobodyAskedForLeavesAPlayerHisAccount) {
  for (const bool agreed : {false, true}) {
    SCOPED_TRACE(agreed);
    platform::activity().raise("connectedToFacebook", agreed, "token7", "17", "Grace H", "");
    t.pass(2);
    EXPECT_EQ(t.popups(), 0u);
  }
  t.open("Register");  // where he may want another one
  platform::activity().raise("connectedToFacebook", true, "token7", "17", "Grace H", "");
  EXPECT_TRUE(t.sees("Enter Your Username"));
}

TEST_F(Links, FacebookLogsItsOwnerInButSilenceMakesNoSecondAccount) {
  server.addPlayer("bob", "b0b-b0b");
  linkBob({{"token", "token7"}});
  leaveAccount();
  facebookAgrees();
  t.tap("Log In");
  server.mute(command::ownerOfLink);
  facebook.connectToFacebook(FacebookManager::withoutFriends);
  t.dismiss("failed or canceled");
  server.mute(command::ownerOfLink, false);
  facebook.connectToFacebook(FacebookManager::withoutFriends);
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_EQ(UserSettings::getInstance()->getUsername(), "bob");
}

TEST_F(Links, ANewcomerFromFacebookTrainsAndSignsUp) {
  leaveAccount();
  facebookAgrees();
  t.tap("Log In");
  facebook.connectToFacebook(FacebookManager::withoutFriends);
  ASSERT_TRUE(t.arrivesOn(pages::Game));
  t.tap("Start");
  openTutorialEnd();
  t.tap("Continue");
  t.dismiss("graceh");
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_EQ(server.latest(command::signUp).text("token"), "token7");
  EXPECT_EQ(UserSettings::getInstance()->password, server.player("graceh").password);
}

TEST_F(Links, SigningUpAsksBeforeItTakesALinkAway) {
  linkBob({{"token", "token7"}});
  facebookAgrees();
  facebook.connectToFacebook(FacebookManager::withoutFriends);
  ASSERT_TRUE(t.sees("unlink your Facebook account from: bob?"));
  t.back();
  EXPECT_TRUE(t.sees("Enter Your Username"));
  EXPECT_EQ(delegate()->facebookToken, "");
}

TEST_F(Links, APictureIsFetchedUntilOneComesAndThenKept) {
  Texts asked, shown;
  const std::string picture = engine::readFile("button/close.png");
  t.web = [&](const std::string& url) {
    asked.push_back(url);
    return engine::HttpReply{true, 200, asked.size() == 1 ? "<html>Please log in to this network</html>" : picture};
  };
  auto show = [&](const std::string& path) { shown.push_back(engine::readFile(path)); };
  for (const char* id : {"", "../secrets/17", "17?x=", "17"}) facebook.getProfilePicture(id, show);
  ASSERT_TRUE(t.comes([&] { return !shown.empty(); }));
  facebook.getProfilePicture("17", show);
  EXPECT_EQ(shown, Texts(2, picture));
  EXPECT_EQ(asked, Texts(2, "https://graph.facebook.com/17/picture?width=100&height=100"));
}

TEST_F(Links, TheGameServicesAreReportedOnceWithConsentAndThenLogIn) {
  activityAnswers("loginToGameServices", [] { platform::activity().raise("loggedInCallback", "g1", "Ada"); });
  UserConsentManager::getInstance()->setPermissionState(false);
  services.loginToGameServices({});
  ASSERT_TRUE(t.comes([&] { return services.signedIn; }));
  EXPECT_EQ(services.gameServicesId, "");

  UserConsentManager::getInstance()->setPermissionState(true);
  services.loginToGameServices({});
  ASSERT_TRUE(t.comes([] { return Stored<std::string>("reportedGameServicesID", "", Key::Scrambled).get() == "g1"; }));
  services.reportGameServicesID();
  GameManager::loggedOut();
  ASSERT_TRUE(t.sees("Tap to play"));
  EXPECT_EQ(server.times(command::linkAccount), 1);

  t.tap("Tap to play");  // the first visit of the register page signs in by itself
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_EQ(UserSettings::getInstance()->getUsername(), "ada");
}

TEST_F(Links, TheGameServicesScreenLeadsToThePlatformsOwn) {
  openPopup<PopupGameServices>();
  for (const auto& [button, screen] : {std::pair{"Leaderboard", "showLeaderboardTaraftar"}, {"Achievements", "showAchievements"}}) {
    t.tap(button);
    EXPECT_TRUE(t.comes([name = screen] { return std::ranges::count(platform::activity().calls, name, &platform::Call::name) == 1; }))
        << button;
  }
}

TEST_F(Links, MatchesAndTotalsUnlockTheHighestAchievement) {
  server.mute(command::achievementTotals);
  const std::string win = "AMATEUR_PLAYER";
  const struct {
    int own, other;
    Texts unlocked;
  } matches[] = {{1, 0, {win}},
                 {1, 0, {win}},
                 {0, 0, {}},
                 {1, 0, {win, "CLEAN_SHEETS_3"}},
                 {2, 1, {win, "CLEAN_SHEETS_3"}},
                 {1, 0, {win, "WIN_SERIES_5"}},
                 {1, 0, {win, "WIN_SERIES_5"}},
                 {1, 1, {}},
                 {1, 0, {win, "WIN_SERIES_5"}},
                 {0, 1, {}},
                 {1, 0, {win}}};
  for (const auto& [own, other, unlocked] : matches) {
    own > other ? services.onMatchWon(own, other) : own < other ? services.onMatchLose(own, other) : services.onMatchTie(own, other);
    EXPECT_EQ(t.told("reportAchievement"), unlocked) << own << ":" << other;
  }
  ASSERT_TRUE(t.comes([&] { return server.times(command::achievementTotals) == int(std::size(matches)); }));

  server.mute(command::achievementTotals, false);
  server.player().wins = 500;
  server.player().supporters = 499;
  services.checkAchievements();
  ASSERT_TRUE(t.comes([&] { return t.told("reportScoreTaraftar") == Texts{"499"}; }));
  EXPECT_EQ(t.told("reportAchievement"), (Texts{"STAR_PLAYER", "FANS_250"}));
}

}  // namespace
