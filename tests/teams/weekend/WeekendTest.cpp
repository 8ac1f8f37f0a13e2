/*
 * Checks the team matches of the weekend from the first tap to the shared chest: the match screen
 * with its fee and limits, the reports and ranks, and the change between weekend and weekday. The
 * fixture starts on a weekend, and the tests reach other states by reporting finished matches,
 * replacing the server's answers or moving its clock. Results reported to the server show on the
 * screen only after a refresh, which openScreen() does before it fetches the page. Deadlines are
 * mostly tested by jumping close to them and sleeping across the rest.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "Monkey.h"
#include "Sounds.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "game/items/PopupSelectItems.h"
#include "game/page/Match.h"
#include "match/MatchHost.h"
#include "net/SocketTCP.h"
#include "standin/Matches.h"
#include "teams/TeamWorld.h"
#include "teams/service/Commands.h"
#include "teams/weekend/Api.h"
#include "teams/weekend/Explanations.h"
#include "teams/weekend/PopupTeamMatch.h"
#include "teams/weekend/PopupTeamMatchesHistory.h"
#include "ui/Make.h"

namespace {

// Being both fixture and world, it lets the tests call tap(), sees() and the like directly, and
// gives each of them a fresh server on a weekend with the explanation already seen.
struct Weekend : testing::Test, TeamWorld {
  Weekend() {
    server.world.shiftToWeekend();
    UserSettings::getInstance()->sawInfoTeamMatch = true;
  }

  // The screen is opened from the callback because it draws on the page data fetched there. As the
  // ASSERTs leave only this function, callers wrap it in ASSERT_NO_FATAL_FAILURE.
  void openScreen() {
    ASSERT_TRUE(refresh());
    teams.fetchTeamMatchesData(app, [](const TeamMatchesPageData&) { openTeamMatches(); });
    ASSERT_TRUE(sees("Play Match"));
    step(60);
  }

  // Reports results without playing. The winner is an index into the players: 0 is the named
  // player and 1 is bob. The team league is what makes the matches count for the weekend.
  void finishMatches(int count, std::optional<int> winner, const std::string& name = "ada") {
    for (int i = 0; i < count; ++i)
      server.matches().ended.emit(
          {.plan = {.players = {server.player(name).id, server.player("bob").id}, .league = leagueId::team}, .winner = winner});
  }
  void servePage(const Body& result) {
    // The body is captured by value, because the handler outlives the temporary that callers pass
    // in.
    server.answer(command::teamMatchesPage, [result](const auto&) { return standin::ok(result).payload; });
  }
  std::string matchesLeft() { return static_cast<Label*>(find("matchesLeft"))->text(); }
};

TEST_F(Weekend, AWonTeamMatchSendsCoinsIntoTheChest) {
  server.matches().searchPatience = 0;
  server.matches().residentsPlay = false;
  delegate()->numbers["checkLatencyPacketCount"] = 3;
  const int diamonds = server.player("ada").money().diamonds;
  ASSERT_NO_FATAL_FAILURE(openScreen());
  // The match is started only once the latency is known; three packets are enough for that here.
  ASSERT_TRUE(comes([] { return delegate()->mainSocket->hasLatencyData(); }));
  tap("Play Match");
  dismiss("Do you want to start a match", "Yes");

  ASSERT_TRUE(comes([] { return delegate()->pageState == pages::Game && !delegate()->pageSwitching; }));
  Match& game = Game::current()->match();
  EXPECT_TRUE(game.context.setup.largeStadium);
  ASSERT_TRUE(comes([&] { return game.stage.popupSelectItems->popup->isOpen(); }));
  game.stage.popupSelectItems->close();
  ASSERT_TRUE(comes([&] { return game.context.matchStarted; }));
  standin::Match& hosted = *server.matches().latest();
  ASSERT_TRUE(comes([&] { return hosted.host().state.phase == match::Phase::Play; }));
  // The host may seat the players in either order, so ada's index is looked up first. A lead of 3
  // and half a second on the clock then let her win almost at once.
  hosted.host().state.players[hosted.player(0).name == "ada" ? 0 : 1].score = 3;
  hosted.host().state.clock = .5;

  ASSERT_TRUE(comes([&] { return find("teamChest"); }, 40));
  // Counted when the chest appears, so that exactly the coins of this win, three of them, are
  // added.
  const int coinsBefore = timesPlayed(*this, "gather.wav");
  ASSERT_TRUE(until([&] { return timesPlayed(*this, "gather.wav") == coinsBefore + 3; }));
  EXPECT_TRUE(until([&] { return !engine::page()->child("teamChest"); }));

  Play::open("Modes");
  ASSERT_NO_FATAL_FAILURE(openScreen());
  EXPECT_EQ(teams.getTeamMatchesData().totalGoldCount, 250);
  EXPECT_EQ(teams.teamMatchPoints(), 3);
  // A weekend starts with 20 matches, so 19 are left after one. The win brought 250 gold and 3
  // points, and the match cost 2 diamonds.
  EXPECT_EQ(matchesLeft(), "19");
  EXPECT_EQ(server.player("ada").money().diamonds, diamonds - 2);
}

TEST_F(Weekend, TheWallLeadsToTheMatchesAndOnWeekdaysToTheWait) {
  // The first round meets the weekend. The loop at its end moves the clock on day by day until a
  // weekday, so the second round meets the waiting screen.
  for (const char* expected : {"Play Match", "only be played on weekends"}) {
    ASSERT_TRUE(refresh());
    teams.openTeamPopup();
    ASSERT_TRUE(reachesWall());
    tap("teamMatches");
    ASSERT_TRUE(sees(expected));
    tap("close");
    tap("closeWall");
    EXPECT_EQ(popups(), 0u);
    while (server.world.weekend()) server.world.shift(86400);
  }
}

TEST_F(Weekend, AWallThatStaysOpenFollowsTheCalendar) {
  constexpr int soon = 100;
  // Jumps to 100 seconds before the given deadline, opens the wall and sleeps across the rest.
  // Then the state has to flip first and the row on the wall has to follow: if the matches ran
  // before, it goes, and otherwise it comes.
  auto changesAfter = [&](engine::Deadline time, const char* expected) {
    const bool ran = teams.teamMatchesRun();
    server.world.shift(time.left() - soon);
    teams.openTeamPopup();
    ASSERT_TRUE(reachesWall());
    sleep(soon);
    ASSERT_TRUE(comes([&] { return teams.teamMatchesRun() != ran; }));
    EXPECT_TRUE(comes([&] { return bool(findText("Team Matches are on going!")) != ran; }));
    tap("teamMatches");
    ASSERT_TRUE(sees(expected));
    step(90);
    EXPECT_TRUE(findText(expected)) << "it has shut again";
    tap("close");
    tap("closeWall");
  };
  ASSERT_TRUE(refresh());
  changesAfter(teams.getBagDataNew().timeLeftNextWeek, "only be played on weekends");
  // This deadline may be read only now, after the first change has brought the client into the
  // week; it leads to the next weekend.
  changesAfter(teams.getTeamData().warsRemainingTime, "Play Match");
}

TEST_F(Weekend, ItsEndReachesAnOpenWallAlsoWithoutTeamBags) {
  // Without the multibag the wall lacks the bag deadline that the test above relies on, so the end
  // has to come from the time left in the page data.
  clubs.ownTeamAsked.connect(app, [](auto&, auto&, standin::World::Members& result) { result.erase("multibag"); });
  teams.openTeamPopup();
  tap("teamMatches");
  ASSERT_TRUE(sees("Play Match"));
  const double left = teams.getTeamMatchesData().timeLeft.left() + 1;
  server.world.shift(left);
  sleep(left);
  tap("teamMatches");
  EXPECT_TRUE(sees("only be played on weekends"));
}

TEST_F(Weekend, ItsEndIsKnownOnceThePageHasToldOfIt) {
  clubs.ownTeamAsked.connect(app, [](auto&, auto&, standin::World::Members& result) { result.erase("multibag"); });
  teams.putAccountAside();
  teams.openTeamPopup();
  ASSERT_TRUE(reachesWall());
  while (server.world.weekend()) server.world.shift(3600);
  // The client does not know yet that the weekend is over, so the first tap asks for the page. The
  // answer tells of the end, and the second tap leads to the waiting screen.
  tap("teamMatches");
  ASSERT_TRUE(hears(command::teamMatchesPage));
  pass(2);
  tap("teamMatches");
  EXPECT_TRUE(sees("only be played on weekends"));
}

TEST_F(Weekend, TheChestEndsWithItsPage) {
  int done = 0;
  TeamMatchChest::receiveGold(3, [&] { ++done; });
  step(40);
  // The page changes while the coins are still on their way. The chest goes with its page, and its
  // callback must not run afterwards.
  Play::open("Menu");
  step(200);
  EXPECT_EQ(done, 0);
  // A chest on the new page does finish within 200 steps, which shows that the zero above was not
  // merely a matter of waiting too briefly.
  TeamMatchChest::receiveGold(1, [&] { ++done; });
  step(200);
  EXPECT_EQ(done, 1);
}

TEST_F(Weekend, SaysWhatIsLacking) {
  ASSERT_NO_FATAL_FAILURE(openScreen());
  // One more than the team has, so each of the three buttons has to refuse. With 12 below, the
  // team is just large enough.
  delegate()->numbers["clanMinUserPlayMatch"] = 13;
  for (Node* button : {findText("Play Match"), find("report"), find("callTeam")}) {
    tap(button);
    dismiss("at least 13 players");
  }
  delegate()->numbers["clanMinUserPlayMatch"] = 12;
  // A match costs 2 diamonds, so 1 is just too few, and exactly 2 lead on to the question.
  UserSettings::getInstance()->setDiamond(1);
  tap("Play Match");
  EXPECT_TRUE(findText("enough diamond"));
  tap("close");
  UserSettings::getInstance()->setDiamond(2);
  tap("Play Match");
  EXPECT_TRUE(findText("Do you want to start a match"));
}

TEST_F(Weekend, ExtraMatchesAreSoldOnce) {
  // Twenty defeats use up the regular matches, so the next tap offers extra ones instead of a
  // match.
  finishMatches(20, 1);
  // One diamond short of the price of 15. The later 16 cover it and leave 1, which is checked
  // after the purchase.
  server.player("ada").startWith({.diamonds = 14});
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("Play Match");
  dismiss("extra 10 matches for 15 diamonds", "Yes");
  ASSERT_TRUE(sees("enough diamond"));
  tap("close");
  EXPECT_EQ(matchesLeft(), "0");

  server.player("ada").startWith({.diamonds = 16});
  // A purchase that the server turns down must change nothing, so that the same offer can be taken
  // up afterwards.
  server.refuse(command::teamMatchAction, "Not today");
  tap("Play Match");
  dismiss("extra 10 matches", "Yes");
  ASSERT_NO_FATAL_FAILURE(dismiss("Not today"));
  server.answer(command::teamMatchAction, {});
  tap("Play Match");
  dismiss("extra 10 matches", "Yes");
  EXPECT_TRUE(comes([&] { return matchesLeft() == "10" && UserSettings::getInstance()->getDiamond() == 1; }));
  EXPECT_EQ(teams.getTeamData().matchLeftCount, 10);

  // The extra matches are now used up too. There is no second sale: the tap only plays the sound
  // of refusal, and the screen stays the one open popup.
  finishMatches(10, 1);
  tap("close");
  ASSERT_NO_FATAL_FAILURE(openScreen());
  const int refusals = timesPlayed(*this, "wrong.wav");
  tap("Play Match");
  EXPECT_EQ(timesPlayed(*this, "wrong.wav"), refusals + 1);
  EXPECT_EQ(popups(), 1u);
}

TEST_F(Weekend, AnAssistantCallsTheTeamAgainOnlyAfterThePause) {
  const standin::Player& ada = server.player("ada");
  // Ada needs this role to call the team.
  clubs.of(ada)->roles[ada.id] = "assistant";
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("callTeam");
  dismiss("call all team players", "Yes");
  ASSERT_TRUE(comes([&] { return teams.getTeamMatchesData().timeLeftToCallTeam.left() > 0; }));
  tap("callTeam");
  dismiss("Time left before you can call");
  // After two hours the pause is over, and the tap brings the question again instead of the time
  // left.
  sleep(7200);
  tap("callTeam");
  EXPECT_TRUE(findText("call all team players"));
}

TEST_F(Weekend, ItsEndClosesTheScreenAndItsQuestion) {
  servePage({{"season", Body{{"timeLeft", 600}}}, {"user", Body{{"matchLeftCount", 1}}}});
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("Play Match");
  // The two popups are the screen and its question about the match. When the 600 seconds run out,
  // both have to close.
  ASSERT_EQ(popups(), 2u);
  sleep(600);
  step(2);
  EXPECT_EQ(popups(), 0u);
}

TEST_F(Weekend, ExplainsItselfOnceAndCountsChatMessages) {
  // Takes back what the fixture has set, so that the explanation comes up on the first opening.
  UserSettings::getInstance()->sawInfoTeamMatch = false;
  ASSERT_NO_FATAL_FAILURE(openScreen());
  dismiss("adds 3 points");
  // Read from storage and not from the settings in memory, so the explanation stays away after a
  // restart as well.
  EXPECT_TRUE(Stored<bool>("sawInfoTeamMatch").get());
  EXPECT_FALSE(find("chatBadge"));
  // A hundred messages are shown as +99, since the badge does not count further.
  raiseTeamMatchesChatBadge(100);
  EXPECT_TRUE(findText("+99"));
  tap("bannerTitle");
  raiseTeamMatchesChatBadge(1);
  ASSERT_NO_FATAL_FAILURE(openScreen());
  // One popup means the screen alone, without a second explanation.
  EXPECT_EQ(popups(), 1u);
}

TEST_F(Weekend, NamesTheRewardThatTheRankEarnsOrTheClosest) {
  auto tier = [](int limit, int value) { return Body{{"rankLimit", limit}, {"rewardType", "gold"}, {"rewardValue", value}}; };
  // The tier up to rank 20 is worth 0 and must never be named. Rank 10 still earns the 7002 of the
  // Top 10, while rank 11 falls into the empty tier and is pointed to the Top 50 with 3004, as is
  // rank 51 beyond the last tier.
  const std::vector<Body> tiers{tier(1, 9001), tier(10, 7002), tier(20, 0), tier(50, 3004)};
  struct Case {
    int rank;
    const char *title, *caption, *amount;
  };
  for (const Case& c : {Case{0, "Current Reward", "Champion", "9.001"}, Case{10, "Current Reward", "Top 10", "7.002"},
                        Case{11, "Closest Reward", "Top 50", "3.004"}, Case{51, "Closest Reward", "Top 50", "3.004"}}) {
    servePage({{"season", Body{{"rewards", tiers}}}, {"team", Body{{"myRankDetail", Body{{"rank", c.rank}}}}}});
    PopupBase* info = nullptr;
    teams.fetchTeamMatchesData(app, [&](const TeamMatchesPageData&) { info = openPopup<PopupTeamRewardsInfo>(); });
    ASSERT_TRUE(sees("Ranking Rewards"));
    for (const char* text : {c.title, c.caption, c.amount}) EXPECT_TRUE(findText(text)) << c.rank << ": " << text;
    info->close();
  }
}

TEST_F(Weekend, TheLeaderboardOpensAtTheOwnTeamAndPagesOnAfterAFailure) {
  // Every other team gets one win and Harbour Lions two, so they lead the list while Big Heads,
  // the player's own team without a win, stand far down.
  for (const auto& [id, club] : clubs.clubs)
    if (club.name != "Big Heads") finishMatches(club.name == "Harbour Lions" ? 2 : 1, 0, clubs.members(club).front()->name);
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("ownRank");
  ASSERT_TRUE(sees("( 57 Teams )"));
  // Hides the match screen behind the leaderboard, so that it does not get in the way of the
  // search for the team's name.
  PopupTeamMatch::setVisibleActivePopup(false);
  ASSERT_TRUE(sees("Big Heads"));

  server.refuse(command::teamMatchesList);
  const int asked = server.times(command::teamMatchesList);
  // Each try is one swipe down the screen, from .6_h to .3_h, which brings higher ranks into view.
  // Small steps between the positions make it a drag and not a jump.
  auto scrollsUpTo = [&](const std::function<bool()>& there) {
    return comes(
        [&] {
          press(Vec2{.5_w, .6_h});
          for (float y : {.5_h, .4_h, .3_h}) {
            step();
            drag(Vec2{.5_w, y});
          }
          step();
          release();
          step(10);
          return there();
        },
        60);
  };
  // Waits until a further page has been asked for and refused. With the answers restored, more
  // scrolling has to ask again and reach the top in spite of the failure.
  ASSERT_TRUE(scrollsUpTo([&] { return server.times(command::teamMatchesList) > asked; }));
  server.answer(command::teamMatchesList, {});
  ASSERT_TRUE(scrollsUpTo([&] { return findText("Harbour Lions"); }));
  std::vector<std::string> row;
  for (const Node* part : findText("Harbour Lions")->parent()->children())
    if (const auto* label = dynamic_cast<const Label*>(part)) row.push_back(label->text());
  // Two wins at 3 points make 6, and a count of zero is drawn as a dash.
  EXPECT_EQ(row, (std::vector<std::string>{"1.", "Harbour Lions", "2", "-", "6"})) << "rank, name, won, lost, points";
}

TEST_F(Weekend, TheReportMarksThePlayerAndOpensOnlyOnce) {
  finishMatches(5, 0);
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("report");
  ASSERT_TRUE(sees("Team Match Report"));
  step(30);
  // Five wins at 250 gold each make 1.250.
  EXPECT_TRUE(findText("1.250"));
  EXPECT_EQ(static_cast<Label*>(findText("ada"))->style().color, ink::own);
  // A second call while the report is open must add nothing: the two popups are the screen and the
  // one report.
  openTeamMatchReport({});
  EXPECT_EQ(popups(), 2u);
}

TEST_F(Weekend, OnMondayTheChestIsSharedAndTheWaitingScreenCountsDown) {
  finishMatches(12, 0);
  while (server.world.weekend()) server.world.shift(86400);
  ASSERT_TRUE(refresh());
  ASSERT_FALSE(teams.getTeamData().chestRewards.empty());
  // Twelve wins at 250 put 3000 into the chest, and ada's share is a twelfth of that, 250.
  EXPECT_EQ(teams.getTeamData().chestRewards[0].value, 250);

  teams.fetchTeamTopFive(app, false, [](const TeamMatchesLeaderBoard& board) { openTeamMatchesAwaiting(board.list); });
  ASSERT_TRUE(sees("Last Week's Top 5"));
  EXPECT_TRUE(findText("Big Heads"));
  // Leaves 90.5 seconds, so the display should reach 80 after about 10.5, within the limit of 12
  // below.
  sleep(teams.getTeamData().warsRemainingTime.left() - 90.5);
  EXPECT_TRUE(until([&] { return findText(secondsToString(1, 80)); }, 12));
  sleep(100);
  step(2);
  EXPECT_EQ(popups(), 1u);
}

TEST(TeamMatchesWait, InArabicTheTimeGrowsAwayFromItsCaption) {
  // Builds its own world instead of using the fixture, because the language has to be given at
  // construction.
  TeamWorld t("ada", {.language = "ar"});
  const engine::Deadline start = t.teams.getTeamData().warsRemainingTime;
  // Leaves five seconds more than an hour. The countdown then falls below the hour while the
  // screen is open, and its text changes in length.
  t.sleep(start.left() - 3605);
  openTeamMatchesAwaiting({});
  t.step(30);
  const Node* caption = t.findText(tr("Remaining Time"));
  const Node* time = t.findText(secondsToString(timeIn::twoUnits, 3605));
  ASSERT_TRUE(caption && time);
  EXPECT_TRUE(t.until([&] { return start.left() < 3599; }, 12));
  // Arabic runs from right to left, so the time stands to the left of its caption and must not
  // grow into it when the text changes.
  EXPECT_LT(time->box().right(), caption->box().x);
}

TEST_F(Weekend, TheHistoryColoursItsRowsByTheResult) {
  auto* history = openPopup<PopupTeamMatchesHistory>();
  // The scores are texts, and 10 against 9 shows that they are compared as numbers, since as text
  // "9" would be the greater. The "x" is no number, so neither side of the second row counts as
  // winner or loser.
  history->list->addItems({{{1, {"1", "Winner", "10"}, {"2", "Loser", "9"}}, {2, {"3", "Even", "x"}, {"4", "Other", "0"}}}});
  step(30);
  auto colorOf = [&](const char* name) { return static_cast<Label*>(findText(name))->style().color; };
  EXPECT_EQ(colorOf("Winner"), (Color{145, 185, 0}));
  EXPECT_EQ(colorOf("Loser"), (Color{223, 54, 3}));
  EXPECT_EQ(colorOf("Even"), colorOf("Other"));
}

TEST_F(Weekend, SurvivesTheMonkey) {
  ASSERT_NO_FATAL_FAILURE(openScreen());
  // The callback gives the monkey a way back to the screen once it has closed it.
  letMonkeyLoose(*this, {.server = &server, .open = [] { openTeamMatches(); }});
}

}  // namespace
