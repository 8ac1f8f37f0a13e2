#include "OnlinePlay.h"
#include "PlayedMatch.h"
#include "Sounds.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"

namespace {

// The test leaves the host's state alone: the user plays by keys, against a resident.
struct WholeMatchThreads : OnlinePlay {
  WholeMatchThreads() : OnlinePlay({.pictures = false}) {}  // the sanitizer cannot follow the graphics driver's threads

  void playToTheEnd() {
    Autopilot pilot(game(), .2f);
    const ScoreBoard& board = *game().stage.scoreBoard;
    std::array<int, 2> shown{};
    auto frame = [&] {
      if (context().matchOver) return true;
      pilot.step([&](Button button, bool down) { key(KeyBindings::get(KeyAction(button)), down); });
      shown = {board.getScore1(), board.getScore2()};
      EXPECT_TRUE(shown[0] <= hosted().players[0].score && shown[1] <= hosted().players[1].score) << "a goal that the host does not know";
      return HasFailure();
    };
    ASSERT_TRUE(comes(frame, 120));
    ASSERT_TRUE(resultComes());
    EXPECT_EQ(record().ownResult.goals, hosted().players[0].score);
    EXPECT_EQ(record().opponentResult.goals, hosted().players[1].score);
    EXPECT_EQ(shown, (std::array<int, 2>{hosted().players[0].score, hosted().players[1].score}));
  }

  void playAResidentTwice() {
    server.matches().rules = match::Rules{.length = 15};
    server.matches().searchPatience = 0;
    ASSERT_NO_FATAL_FAILURE(launch());
    ASSERT_TRUE(comes([] { return context().matchFound; }));
    server.weather = poorLine;
    for (int round : {1, 2}) {
      if (round == 2) result().rematchCallback();
      ASSERT_NO_FATAL_FAILURE(kickOff());
      ASSERT_FALSE(context().setup.robotMatch);
      ASSERT_NO_FATAL_FAILURE(playToTheEnd());
    }
    EXPECT_EQ(server.player().lastMatches.size(), 2u);
    game().exit.exitAction();
    EXPECT_TRUE(arrivesOn(pages::Menu));
  }
};

TEST_F(WholeMatchThreads, AndItsRematchEndAsTheHostSawThemOnALineOfTheirOwn) { playAResidentTwice(); }

TEST_F(WholeMatchThreads, AndItsRematchEndAsTheHostSawThemOnTheLobbysLine) {
  server.matches().onLobbyHost = true;
  playAResidentTwice();
}

TEST_F(WholeMatchThreads, ThePageCanGoWhileDatagramsPourIn) {
  for (bool onLobbyHost : {false, true}) {
    server.matches().onLobbyHost = onLobbyHost;
    ASSERT_NO_FATAL_FAILURE(playBob());
    ASSERT_TRUE(sees(" ms"));
    open("Modes");
    pass(1);
    bob.ask(command::leaveMatch);
  }
}

TEST_P(OnEitherLine, EveryPowerShowsOnTheFieldAndEndsAgain) {
  server.matches().rules = match::Rules{.length = 200, .ballSize = 1.5f, .powerSeconds = 1, .timeWasting = false};
  server.player().skills["scale"] = 10;
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.weather = poorLine;
  const PlayerActor &own = *game().stage.player1, &other = *game().stage.player2;
  const std::pair<const char*, std::function<bool()>> powers[] = {{"freeze", [&] { return other.isFrozen(); }},
                                                                  {"playerup", [&] { return own.isSizeUp(); }},
                                                                  {"invisibility", [&] { return own.isInvisible(); }},
                                                                  {"movereverse", [&] { return other.isMoveReverse(); }},
                                                                  {"clone", [&] { return own.body.clone && own.body.cloneX < -200; }},
                                                                  {"goallarge", [&] { return other.getGoalAreaScale() > 1; }},
                                                                  {"goalsmall", [&] { return own.getGoalAreaScale() < 1; }},
                                                                  {"ballfreeze", [] { return game().ball.frozen; }},
                                                                  {"plustime", [&] { return !find("clock"); }}};
  EXPECT_GT(own.scale().y, other.scale().y);
  EXPECT_GT(game().stage.ballScale, 1);
  MenuInGameUseItem& menu = *game().stage.useItemMenu;
  for (const auto& [name, shows] : powers) {
    ASSERT_TRUE(comes([] { return context().ballInPlay && game().online.live() && !context().connectionPause; }));
    menu.setSelected({name});
    menu.reset();
    menu.useItem(0);
    ASSERT_TRUE(comes(shows, 3)) << name;
    ASSERT_TRUE(comes([&shows = shows] { return !shows(); })) << name;
  }
  EXPECT_EQ(timesPlayed(*this, "player/item-red.wav"), 1) << "the clock's own: all was good news";
  hosted().players[1].comaTime = 1;
  EXPECT_TRUE(comes([&] { return other.isComa(); }, 3));
  EXPECT_TRUE(comes([&] { return !other.isComa(); }, 3));
}

}  // namespace
