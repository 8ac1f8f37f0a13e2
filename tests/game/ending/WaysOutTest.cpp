// From the result on: the ways to another match, and home.
#include <algorithm>

#include "../online/OnlinePlay.h"
#include "social/profile/Api.h"
#include "ui/ButtonImage.h"
#include "ui/popups/PopupManager.h"

namespace {

struct WaysOut : OnlinePlay {
  WaysOut() : OnlinePlay({.pictures = false}) {}

  void endMatch() {
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
  }
  void askForRematch() {
    tap("rematch");
    ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked); }));
  }
  static void closeTopPopup() { PopupManager::getInstance()->openStack().back()->close(); }
};

TEST_F(WaysOut, WhoLeavesSaysThatNoRematchComes) {
  enum Moment { Asking, Asked, AskedBeforeTheResult };
  for (Moment moment : {Asking, Asked, AskedBeforeTheResult}) {
    ASSERT_NO_FATAL_FAILURE(playBob());
    runOutHostedClock();
    ASSERT_TRUE(comes([=] { return moment == AskedBeforeTheResult ? context().matchOver : result().popup->isOpen(); }));
    if (moment == Asking) {
      ASSERT_NO_FATAL_FAILURE(askForRematch());
    } else {
      bob.ask(command::rematchAsk);
      pass(.5f);
      ASSERT_EQ(bool(findText("Opponent wants to re-match")), moment == Asked);
    }
    const int answer = moment == Asking ? command::rematchWithdraw : command::rematchDecline;
    const int before = server.times(answer);
    delegate()->page("Modes");
    ASSERT_TRUE(arrivesOn(pages::Modes));
    EXPECT_EQ(server.times(answer), before + 1) << moment;
  }
}

TEST_F(WaysOut, NobodyWaitsForARematchThatCannotCome) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  ASSERT_NO_FATAL_FAILURE(endMatch());
  ASSERT_NO_FATAL_FAILURE(askForRematch());
  step(1600, .1f);
  dismiss("Opponent rejected");
  EXPECT_TRUE(comes([&] { return bob.times(command::rematchWithdraw); }));

  delegate()->page("Modes");
  ASSERT_TRUE(arrivesOn(pages::Modes));
  ASSERT_NO_FATAL_FAILURE(playBob());
  ASSERT_NO_FATAL_FAILURE(endMatch());
  tap("rematch");
  ASSERT_TRUE(sees("Waiting for opponent"));
  const standin::Aim matchLine{.line = standin::Line::Match};
  server.forgetSessions(matchLine);
  server.drop(matchLine);
  dismiss("Connection to Match Server was lost");
  EXPECT_FALSE(findText("Waiting for opponent") || find("rematch"));
}

TEST_F(WaysOut, BetweenTheGamesOfASeriesItsBetIsNotLostUnasked) {
  const int own = server.player().id;
  const MatchSetup others = privateSetup(server.matches().make({.players = {own, server.player("dora").id}}));
  const std::string friendsId = server.player("dora").idText();
  server.player().friends.insert(server.player("dora").id);
  auto loseGame = [&] {
    ASSERT_NO_FATAL_FAILURE(bobJoins());
    ASSERT_NO_FATAL_FAILURE(kickOff());
    ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
    ASSERT_NO_FATAL_FAILURE(endMatch());
  };
  for (bool playedOut : {true, false}) {
    MatchSetup setup = privateSetup(server.matches().make(
        {.players = {own, server.player("bob").id}, .entry = {.gold = 100}, .prize = {.gold = 200}, .winsNeeded = 2}));
    setup.stakeMatch = true;
    setup.entryPrice = 100;
    ASSERT_NO_FATAL_FAILURE(launch(std::move(setup)));
    ASSERT_NO_FATAL_FAILURE(loseGame());
    for (const char* way : {"home", "store"}) {
      tap(way);
      dismiss("you will lose 100 gold", "No");
    }
    EXPECT_FALSE(launchIfFree(others));
    showUserProfile(friendsId);
    ASSERT_TRUE(sees("Play Match"));
    EXPECT_TRUE(dynamic_cast<ButtonImage*>(find("playMatch"))->disabled) << "the friend would wait in an empty match";
    closeTopPopup();
    if (playedOut) {
      result().nextMatchCallback();
      game().exit.exitAction();
      dismiss("you will lose 100 gold", "No");
      ASSERT_NO_FATAL_FAILURE(loseGame());
    } else {
      bob.ask(command::leaveMatch);
      pass(1);
    }
    tap("home");
    ASSERT_TRUE(arrivesOn(pages::Modes)) << "played out: " << playedOut;
  }
}

TEST_F(WaysOut, TheWayBackToTheRoomWaitsForWhatLiesAboveTheResult) {
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}));
  setup.playerRoomMatch = true;
  ASSERT_NO_FATAL_FAILURE(launch(std::move(setup)));
  ASSERT_NO_FATAL_FAILURE(bobJoins());
  ASSERT_NO_FATAL_FAILURE(kickOff());
  server.delay(command::profile, 5);
  ASSERT_NO_FATAL_FAILURE(endMatch());
  pass(4);
  ASSERT_EQ(delegate()->pageState, pages::Game) << "the result has just come";
  showUserProfile(server.player("bob").idText());
  pass(10);
  ASSERT_EQ(delegate()->pageState, pages::Game);
  closeTopPopup();
  EXPECT_TRUE(arrivesOn(pages::Menu, 8));
}

TEST_F(WaysOut, WhoCannotPayForARematchMayAskAgainWhenHeCan) {
  ASSERT_NO_FATAL_FAILURE(playBob({.stakeMatch = true, .prize = 200, .entryPrice = 100}));
  ASSERT_NO_FATAL_FAILURE(endMatch());
  auto& user = *UserSettings::getInstance();
  const int gold = user.getGold();
  user.setGold(99);
  tap("rematch");
  ASSERT_TRUE(sees("enough gold"));
  closeTopPopup();
  user.setGold(gold);
  ASSERT_NO_FATAL_FAILURE(askForRematch());
  EXPECT_FALSE(find("rematch"));
}

TEST_F(WaysOut, TheNextSearchBeginsWithoutTheNoiseOfTheLastPowers) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  for (match::Item power : {match::Item::Clone, match::Item::PlayerUp, match::Item::MoveReverse, match::Item::BallFreeze})
    game().powers.offlineUseItemForPlayer(1, power);
  game().local.endMatch();
  ASSERT_TRUE(resultComes());
  const size_t before = played().size();
  result().nextMatchCallback();
  const auto sounds = played();
  EXPECT_TRUE(std::none_of(sounds.begin() + long(before), sounds.end(), [](auto& name) { return name.starts_with("audio/player/"); }));
}

}  // namespace
