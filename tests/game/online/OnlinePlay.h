#pragma once

#include <gtest/gtest.h>

#include "Visit.h"
#include "core/RobotMatches.h"
#include "core/UserSettings.h"
#include "game/items/PopupSelectItems.h"
#include "game/online/Commands.h"
#include "game/page/Match.h"
#include "game/result/PopupGameEnd.h"
#include "match/MatchHost.h"
#include "net/SocketTCP.h"
#include "standin/Matches.h"
#include "standin/Person.h"
#include "store/boosters/Api.h"

inline constexpr standin::Weather poorLine{.delay = .1, .jitter = .02, .loss = .1};

// Ada on the match page, with a server whose matches are short, and Bob as the other person.
struct OnlinePlay : Visit {
  standin::Person& bob = server.as("bob");

  explicit OnlinePlay(Options options = {}) : Visit(std::move(options)) {
    server.matches().rules = match::Rules{.length = 60};
    server.matches().searchPatience = 1000;
    delegate()->numbers["checkLatencyPacketCount"] = 3;
  }

  static Match& game() { return Game::current()->match(); }
  static MatchContext& context() { return game().context; }
  static PopupGameEnd& result() { return *game().stage.popupGameEnd.get(); }
  static const EndRecord& record() { return game().end.record; }
  static std::string storedReport() { return robotMatchReports(); }
  match::State& hosted() { return server.matches().latest()->host().state; }

  void launch(MatchSetup setup = {}) {
    ASSERT_TRUE(comes([] { return delegate()->offline || delegate()->mainSocket->hasLatencyData(); }));
    launchMatch(std::move(setup));
    ASSERT_TRUE(arrivesOn(pages::Game));
  }

  // Bob is the second to search, and plays on the right.
  void pairWithBob(int league = 0) {
    const int searches = server.times(command::search);
    ASSERT_TRUE(comes([&] { return server.times(command::search) > searches; }));
    bob.ask(command::search, {{"id", "game"}, {"active", true}, {"leagueID", league}});
    ASSERT_TRUE(comes([&] { return server.matches().of(server.player("bob")); }));
  }
  void bobJoins() {
    ASSERT_TRUE(bob.ask(Session::JoinMatch, {{"id", "game"}, {"iid", server.matches().latest()->iid}}).ok);
    bob.ask(command::ready, {{"ready", true}});
  }
  void reachPick() {
    ASSERT_TRUE(comes([] { return game().stage.popupSelectItems->popup->isOpen(); }));
  }
  void kickOff() {
    ASSERT_NO_FATAL_FAILURE(reachPick());
    game().stage.popupSelectItems->close();
    ASSERT_TRUE(comes([] { return context().matchStarted; }));
  }
  void playBob(MatchSetup setup = {}) {
    const int league = setup.roomType;
    ASSERT_NO_FATAL_FAILURE(launch(std::move(setup)));
    ASSERT_NO_FATAL_FAILURE(pairWithBob(league));
    ASSERT_NO_FATAL_FAILURE(bobJoins());
    ASSERT_NO_FATAL_FAILURE(kickOff());
  }
  void playRobot() {
    delegate()->forceFakePlayer = true;
    ASSERT_NO_FATAL_FAILURE(launch());
    ASSERT_NO_FATAL_FAILURE(kickOff());
  }
  MatchSetup privateSetup(const standin::Match& made) {
    return {.params = serverParams(Json::parse(server.matches().whereIs(made).text())), .multiplayerMatch = true};
  }

  void runBooster(const char* name, Booster booster) {
    server.player().timed[name] = server.world.now() + 900;
    SpecialProductManager::getInstance()->getSpecialProductData(true);
    ASSERT_TRUE(comes([=] { return SpecialProductManager::getInstance()->getX2TimeLeft(booster) > 0; }));
  }

  // The host's ball is put before the other side's goal line.
  void hostedGoalFor(int side) {
    ASSERT_TRUE(comes([&] { return hosted().phase == match::Phase::Play; }));
    const int before = hosted().players[side - 1].score;
    ASSERT_TRUE(comes([&] {
      if (hosted().players[side - 1].score > before) return true;
      hosted().ballX = side == 1 ? 230 : -230;
      hosted().ballY = -30;
      return false;
    }));
  }
  void runOutHostedClock() { hosted().clock = .5; }
  bool resultComes(float seconds = 20) {
    return comes([] { return result().popup->isOpen(); }, seconds);
  }
};

// The match server on a line of its own, and on the lobby's.
struct OnEitherLine : OnlinePlay, testing::WithParamInterface<bool> {
  OnEitherLine() { server.matches().onLobbyHost = GetParam(); }
  static std::string nameOf(const testing::TestParamInfo<bool>& line) { return line.param ? "Lobby" : "Own"; }
};
