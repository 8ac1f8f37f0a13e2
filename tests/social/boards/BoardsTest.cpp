#include "Monkey.h"
#include "core/UserSettings.h"
#include "game/figure/PlayerActor.h"
#include "game/skills/Api.h"
#include "social/SocialWorld.h"
#include "social/boards/Api.h"
#include "social/boards/BoardRecords.h"
#include "social/boards/Commands.h"
#include "social/friends/Commands.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"
#include "social/profile/PopupSelectCountry.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"

namespace {

// "p001" leads both boards, far ahead of the residents.
void addLeaders(SocialWorld& t, int count) {
  for (int rank = 1; rank <= count; ++rank) {
    auto& player = t.server.player(sformat("p%03i", rank));
    player.points = player.supporters = 9'000'000 - rank;
  }
}

bool highlighted(Node* name) { return name && static_cast<Label*>(name)->style().color == ink::own; }

TEST(Boards, OpenAtAPlayerAndPageBothWaysAlsoAfterAFailure) {
  SocialWorld t;
  addLeaders(t, 80);
  const struct {
    std::function<void()> open;
    int command;
  } boards[] = {{[&] { openLeaderboard("current", t.idOf("p040")); }, command::seasonBoard},
                {[&] { openFanBoard(t.idOf("p040")); }, command::fanBoard}};
  for (const auto& [open, pages] : boards) {
    open();
    ASSERT_TRUE(t.sees("p040"));
    EXPECT_TRUE(highlighted(t.findText("p040")));
    EXPECT_TRUE(t.findText("40."));

    t.server.refuse(pages);
    const int asked = t.server.times(pages);
    for (int i = 0; i < 12; ++i) t.scroll(-.3_h);
    ASSERT_TRUE(t.hears(pages, asked + 1));
    t.server.answer(pages, {});
    EXPECT_TRUE(t.scrollTo("p001", -.3_h));
    EXPECT_TRUE(t.scrollTo("p075", .4_h));
    t.closeAll();
  }
}

TEST(Boards, ASearchMovesTheBoardOrSaysWhyNot) {
  SocialWorld t;
  addLeaders(t, 30);
  openFanBoard();
  ASSERT_TRUE(t.sees("p001"));
  t.tap("Player Name");
  t.type("nobody");
  t.server.mute(command::fanRank);
  t.tap("search");
  ASSERT_TRUE(t.sees("Connection Error"));
  t.tap("Okay");
  t.server.mute(command::fanRank, false);
  t.tap("search");  // the button is still a lens
  ASSERT_TRUE(t.sees("Player Not Found"));
  t.tap("Okay");
  EXPECT_TRUE(t.findText("p001"));

  t.tap("search");  // now it is a cross, which ends the search
  t.tap("Player Name");
  t.type("P025");
  t.tap("search");
  ASSERT_TRUE(t.sees("p025"));
  EXPECT_TRUE(highlighted(t.findText("p025")));
}

TEST(Boards, FindAPlayerWhoHasJoinedThemSinceOnANewPage) {
  SocialWorld t;
  openFanBoard();
  ASSERT_TRUE(t.comes([&] { return t.find("search"); }));
  t.pass(1);
  for (int i = 0; i < 20; ++i) t.server.player(sformat("late%02i", i)).supporters = -1 - i;
  t.tap("Player Name");
  t.type("LATE19");
  t.tap("search");
  t.step(60);
  ASSERT_TRUE(t.sees("late18"));
  EXPECT_TRUE(highlighted(t.findText("late19")));
}

TEST(Boards, AFoundRankWhosePageIsGoneLeadsToTheTop) {
  SocialWorld t;
  addLeaders(t, 1);
  t.server.answer(command::fanRank, [](const Json&) { return R"({"status":"ok","result":{"rank":4000}})"; });
  openFanBoard(t.idOf("bob"));
  EXPECT_TRUE(t.sees("p001"));
}

TEST(Boards, APageWithoutItsListIsNotTheEndOfTheBoard) {
  const Reply reply{.ok = true, .result = Json::parse(R"({"pager":{"pages":4},"leaderboard":null})")};
  EXPECT_FALSE(readPage(reply, "leaderboard", 2, readFanLine).ok);
}

TEST(Boards, WithoutARankTheSeasonBoardClosesAndTheFanBoardShowsItsTop) {
  SocialWorld t;
  addLeaders(t, 1);
  for (int ranks : {command::playerRank, command::fanRank})
    t.server.answer(ranks, [](const Json&) { return R"({"status":"ok","result":{"rank":0}})"; });
  openLeaderboard("current", t.idOf("bob"));
  t.tap("Okay");
  EXPECT_EQ(t.popups(), 0u);
  openFanBoard(t.idOf("bob"));
  t.tap("Okay");
  EXPECT_TRUE(t.sees("p001"));
}

TEST(Boards, AFirstPageThatFailsIsAskedAgainAndWildNumbersDoNoHarm) {
  SocialWorld t;
  t.server.refuse(command::fanBoard);
  openFanBoard();
  ASSERT_TRUE(t.hears(command::fanBoard));
  t.server.answer(command::fanBoard, [](const Json&) {
    return R"({"status":"ok","result":{"pager":{"page":2147483647,"pages":-4},
      "leaderboard":[7,{"user":{"id":"1","username":"wild"},"winrate":99.99,"type":{"headid":99999}}]}})";
  });
  EXPECT_TRUE(t.sees("wild"));
  EXPECT_TRUE(t.sees("99%"));
}

TEST(Boards, TheChampionsPageDownAndTheTopFiveLeadToLastSeason) {
  SocialWorld t;
  openChampions();
  ASSERT_TRUE(t.hears(command::champions));
  EXPECT_TRUE(t.comes([&] {
    t.scroll(.3_h, .5_w + 100_u);
    return t.server.latest(command::champions).number("page") == 4;
  }));
  for (int i = 0; i < 5; ++i) t.scroll(.3_h, .5_w + 100_u);
  EXPECT_EQ(t.server.times(command::champions), 4);
  t.tap({.5_w - 80_u, .5_h});
  ASSERT_TRUE(t.sees("total players"));
  EXPECT_TRUE(t.comes([&] { return t.server.latest(command::seasonBoard).text("board") == "list"; }));
  EXPECT_EQ(t.server.latest(command::seasonBoard).text("season"), "last");
}

TEST(Boards, SpeakThePlayersLanguageAlsoWhereTheServerWritesEnglish) {
  SocialWorld t("ada", {.pictures = false, .language = "de"});
  addLeaders(t, 3);
  openFanBoard();
  ASSERT_TRUE(t.sees("\nMonaten"));
  const Node* period = t.findText("\nMonaten");
  EXPECT_GT(period->box().x, static_cast<BoardRow*>(period->parent())->cellPlates.back()->box().x + 1_u);
  openChampions();
  EXPECT_TRUE(t.sees("der Saison"));
}

TEST(Profile, ARowLeadsToAProfileAndOnToItsMatchesAndTheNextProfile) {
  SocialWorld t;
  t.server.player("Greta").points = 9'000'000;
  openLeaderboard();
  t.tap("Greta");
  t.tap("Last Matches");
  ASSERT_TRUE(t.sees("- Last Matches"));
  EXPECT_TRUE(t.comes([&] {
    t.scroll(.3_h);
    return t.server.latest(command::lastMatches).number("page") == 2;
  }));
  EXPECT_EQ(t.server.latest(command::lastMatches).text("userid"), t.idOf("Greta"));
  t.step(90);
  t.tap({.5_w + 130_u, .5_h + 5_u});
  ASSERT_TRUE(t.sees("Season Rank"));
  t.pass(.5f);
  EXPECT_EQ(t.server.times(command::playerData), 2);
  EXPECT_EQ(t.popups(), 3u);  // the board, the matches, and only the newer profile
}

TEST(Profile, ItsButtonsFollowWhoIsShown) {
  SocialWorld t;
  delegate()->randomMatchmaking = true;
  bool known = false;
  TeamManager::getInstance()->fetchTeamData(true, [&] { known = true; });
  ASSERT_TRUE(t.comes([&] { return known; }));
  t.server.player("ada").friends.insert(t.server.player("mate").id);
  const struct {
    const char* name;
    bool add, play, invite;
  } cases[] = {{"ada", false, false, false}, {"mate", false, true, true}, {"stranger", true, false, true}};
  for (const auto& [name, add, play, invite] : cases) {
    t.closeAll();
    showUserProfile(t.idOf(name));
    ASSERT_TRUE(t.sees("Season Rank"));
    t.step(15);
    EXPECT_EQ(bool(t.findText("Add As Friend")), add) << name;
    EXPECT_EQ(bool(t.findText("Play Match")), play) << name;
    EXPECT_EQ(bool(t.findText("Invite")), invite) << name;
  }
  for (const char* once : {"Add As Friend", "Invite"}) {
    t.tap(once);
    t.tap("Yes");
    t.pass(.5f);
    while (t.popups() > 1) t.tap("Okay");
    t.tap(once);
    EXPECT_EQ(t.popups(), 1u) << once;
  }
  EXPECT_EQ(t.server.times(command::addFriend), 1);
  t.closeAll();
  showUserProfile(t.idOf("stranger"));
  t.tap("Invite");  // has no effect: the server says that she is invited already
  EXPECT_EQ(t.popups(), 1u);
  t.tap("Global Rank");  // there is no fan board while opponents are drawn at random
  EXPECT_EQ(t.popups(), 1u);
  t.tap("Last Matches");
  ASSERT_TRUE(t.sees("didn't play any matches"));
  t.tap("Okay");
  EXPECT_EQ(t.popups(), 1u);
}

TEST(Profile, ItsCountsAndRanksAreThatPlayers) {
  SocialWorld t;
  standin::Player& greta = t.server.player("Greta");
  std::tie(greta.wins, greta.losses, greta.draws, greta.average) = std::tuple(41, 42, 43, 44);
  showUserProfile(greta.idText());
  ASSERT_TRUE(t.sees("Season Rank"));
  float left = 0;
  for (const char* count : {"41", "42", "43", "44"}) {
    const float x = t.findText(count)->toScreen({}).x;
    EXPECT_GT(x, left) << count;
    left = x;
  }
  for (const auto& [button, number] : {std::pair{"Season Rank", command::playerRank}, {"Global Rank", command::fanRank}}) {
    t.tap(button);
    ASSERT_TRUE(t.hears(number)) << button;
    EXPECT_EQ(t.server.latest(number).text("id"), greta.idText());
    ASSERT_TRUE(t.sees("Player Name"));
    t.step(60);
    t.back();
  }
}

TEST(Profile, ALongNameStandsClearOfItsFlag) {
  SocialWorld t;
  showUserProfile(t.idOf("TheLongestName16"));
  ASSERT_TRUE(t.sees("TheLongestName16"));
  EXPECT_GT(t.findText("TheLongestName16")->box().x, t.find("cardFlag")->box().right());
}

TEST(Profile, WhoeverIsLargerThanThePlayerDoesNotSinkInTheGround) {
  SocialWorld t;
  t.server.player("Greta").skills["scale"] = topSkillLevel;
  showUserProfile(t.idOf("Greta"));
  ASSERT_TRUE(t.sees("Season Rank"));
  t.step(60);
  const Node* figure = static_cast<PlayerProfileCard*>(t.find("cardStats")->parent())->figure;
  const float before = figure->toScreen({}).y;
  t.step(9 * 60);  // it has risen on its toes once
  EXPECT_NEAR(figure->toScreen({}).y, before, 1_u);
}

TEST(Profile, ARefusalOrSilenceLeavesNothingStanding) {
  SocialWorld t;
  showUserProfile("999999");
  EXPECT_TRUE(t.comes([&] { return t.server.times(command::playerData) == 1 && t.popups() == 0; }));
  t.server.mute(command::playerData);
  showUserProfile(t.idOf("bob"));
  EXPECT_EQ(t.popups(), 1u);
  EXPECT_TRUE(t.comes([&] { return t.popups() == 0; }, 12));
  t.server.mute(command::playerData, false);
  showUserProfile(t.idOf("bob"));
  EXPECT_TRUE(t.sees("Season Rank"));
}

TEST(CountryPicker, LeadsBackToTheContinentsAndHandsOverOnlyWhatIsConfirmed) {
  SocialWorld t;
  std::string chosen;
  openPopup<PopupSelectCountry>(false, [&](const std::string& code) { chosen = code; });
  t.tap("Asia");
  t.tap("close");
  t.tap("Europe");
  t.step(30);
  EXPECT_FALSE(t.findText("Åland"));
  t.tap(t.findText("Andorra")->parent());
  t.tap("No");
  EXPECT_EQ(chosen, "");
  t.tap(t.findText("Andorra")->parent());
  t.tap("Yes");
  EXPECT_EQ(chosen, "AD");
  EXPECT_EQ(t.popups(), 0u);
}

TEST(Boards, OutliveTheMonkey) {
  SocialWorld t;
  int round = 0;
  const Fn screens[] = {[&] { showUserProfile(t.idOf("Greta")); }, [] { openFanBoard(); }, [] { openChampions(); }, [] { openNews(); }};
  letMonkeyLoose(t, {.server = &t.server, .open = [&] { screens[round++ % 4](); }, .moves = 200});
}

}  // namespace
