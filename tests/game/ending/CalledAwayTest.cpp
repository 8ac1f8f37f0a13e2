// Others begin a match while the player is anywhere: it must neither be lost nor cost him the one that he plays.
#include "../online/OnlinePlay.h"
#include "progress/missions/Commands.h"
#include "progress/missions/MissionService.h"
#include "rooms/hosted/Api.h"

namespace {

struct CalledAway : OnlinePlay {
  CalledAway() : OnlinePlay({.pictures = false}) {}

  // The three kinds of call. Each names the match's place on the server.
  void friendAgrees(const standin::Match& made) {
    server.push(command::matchAgreed, server.matches().whereIs(made).add("status", "ok").add("info", Body{{"time", 90}}).text());
  }
  void roomStarts(const standin::Match& made) {
    server.push(command::roomMatchStarts, server.matches().whereIs(made).add("rules", Body{{"time", 90}}).text());
  }
  void watches(const standin::Match& made) {
    server.answer(command::watchMatch, [where = standin::ok(server.matches().whereIs(made))](const Json&) { return where.payload; });
    PlayerRooms::getInstance()->watch(1);
  }

  // Where the player may be.
  void cupChosen() { launchMatch({.cupMatch = true}, .5f, true); }
  void searching() {
    ASSERT_NO_FATAL_FAILURE(launch({.stakeMatch = true}));
    ASSERT_TRUE(comes([&] { return server.latest(command::search).flag("active"); }));
  }
  void opponentFound() {
    ASSERT_NO_FATAL_FAILURE(launch());
    ASSERT_NO_FATAL_FAILURE(pairWithBob());
  }
  void friendAwaited() {
    ASSERT_NO_FATAL_FAILURE(launch(privateSetup(server.matches().make({.players = {server.player().id, server.player("cleo").id}}))));
  }
  void inPlay() { ASSERT_NO_FATAL_FAILURE(playBob()); }
  void timeUp() {
    ASSERT_NO_FATAL_FAILURE(playRobot());
    server.delay(command::matchResult, .5);
    game().local.endMatch();
  }
  void resultFetched() {
    ASSERT_NO_FATAL_FAILURE(playRobot());
    server.delay(command::profile, .5);
    game().local.endMatch();
    ASSERT_TRUE(comes([] { return context().matchOver; }));
  }
  void lastSteps() {
    ASSERT_NO_FATAL_FAILURE(resultFetched());
    pass(.8f);
    ASSERT_TRUE(context().endShown);
  }
  void resultOpen() {
    ASSERT_NO_FATAL_FAILURE(playRobot());
    game().local.endMatch();
    ASSERT_TRUE(resultComes());
  }
  void rematchOffered() {
    ASSERT_NO_FATAL_FAILURE(playBob());
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
    bob.ask(command::rematchAsk);
    ASSERT_TRUE(sees("Opponent wants to re-match"));
  }
};

struct Case {
  const char* name;
  void (CalledAway::*goThere)();
  void (CalledAway::*call)(const standin::Match&);
  bool goes;
};
struct FromAnywhere : CalledAway, testing::WithParamInterface<Case> {};
using Ada = CalledAway;
INSTANTIATE_TEST_SUITE_P(Match, FromAnywhere,
                         testing::Values(Case{"CupChosen", &Ada::cupChosen, &Ada::friendAgrees, true},
                                         Case{"Searching", &Ada::searching, &Ada::friendAgrees, true},
                                         Case{"SearchingForAWatcher", &Ada::searching, &Ada::watches, true},
                                         Case{"OpponentFound", &Ada::opponentFound, &Ada::roomStarts, false},
                                         Case{"FriendAwaited", &Ada::friendAwaited, &Ada::roomStarts, true},
                                         Case{"InPlay", &Ada::inPlay, &Ada::friendAgrees, false},
                                         Case{"InPlayForAWatcher", &Ada::inPlay, &Ada::watches, false},
                                         Case{"TimeUp", &Ada::timeUp, &Ada::friendAgrees, true},
                                         Case{"ResultFetched", &Ada::resultFetched, &Ada::friendAgrees, true},
                                         Case{"LastSteps", &Ada::lastSteps, &Ada::roomStarts, true},
                                         Case{"ResultOpen", &Ada::resultOpen, &Ada::watches, true},
                                         Case{"RematchOffered", &Ada::rematchOffered, &Ada::friendAgrees, true}),
                         [](auto& row) { return row.param.name; });

TEST_P(FromAnywhere, TheMatchBeginsUnlessAnotherWouldBeLost) {
  const Case& row = GetParam();
  ASSERT_NO_FATAL_FAILURE((this->*row.goThere)());
  const Game* before = Game::current();
  const standin::Match& made = server.matches().make({.players = {server.player().id, server.player("dora").id}});
  for (float pause : {.1f, 1.5f}) {  // the call may come twice
    (this->*row.call)(made);
    pass(pause);
  }

  ASSERT_TRUE(Game::current());
  if (!row.goes) {
    EXPECT_EQ(Game::current(), before);
    EXPECT_TRUE(context().matchFound && !context().matchOver);
    return;
  }
  EXPECT_EQ(context().param("iid"), made.iid);
  EXPECT_TRUE(context().setup.multiplayerMatch);
  bob.ask(command::search, {{"id", "game"}, {"active", true}});
  server.as("dora").ask(Session::JoinMatch, {{"id", "game"}, {"iid", made.iid}});
  EXPECT_TRUE(comes([] { return context().allPlayersFetched; }));
  EXPECT_EQ(server.matches().latest(), &made) << "Bob was paired with a player who has gone";
}

// The rewards were claimed on the home page, just before the match began.
TEST_F(CalledAway, NoMatchIsLeftForRewardsThatAreRefused) {
  int claims = 0;
  server.delay(command::collectMissionReward, 2);
  server.answer(command::collectMissionReward,
                [&](const Json&) { return standin::refusal(++claims == 1 ? "Server is busy" : "Collected already").payload; });
  for (int i = 0; i < 2; ++i) MissionService::get().collectDiamonds();
  ASSERT_NO_FATAL_FAILURE(friendAwaited());
  const Game* before = Game::current();
  pass(5);
  EXPECT_EQ(claims, 2);
  ASSERT_EQ(Game::current(), before);
  EXPECT_FALSE(findText("Daily Missions"));
  delegate()->page("Modes");
  EXPECT_TRUE(arrivesOn(pages::Splash));  // where everything is fetched again
}

// By the time the game asks what became of the lost answer, the match has long begun.
TEST_F(CalledAway, NoMatchIsCoveredForARoomThatDoesNotAnswer) {
  for (int command : {command::joinRoom, command::currentRoom}) server.mute(command);
  PlayerRooms::getInstance()->enter(command::joinRoom, {{"id", 1}}, nullptr);
  ASSERT_NO_FATAL_FAILURE(inPlay());
  ASSERT_TRUE(comes([&] { return server.times(command::currentRoom); }));
  step(2);
  EXPECT_FALSE(find("loading"));
}

}  // namespace
