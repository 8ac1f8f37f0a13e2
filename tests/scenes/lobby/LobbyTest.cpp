#include "Monkey.h"
#include "Visit.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "game/page/Api.h"
#include "game/skills/Api.h"
#include "match/Bytes.h"
#include "net/Session.h"
#include "progress/events/Api.h"
#include "progress/events/Commands.h"
#include "scenes/hub/Commands.h"
#include "scenes/lobby/Api.h"
#include "scenes/lobby/Commands.h"
#include "scenes/title/Api.h"
#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "social/profile/Api.h"
#include "standin/answers/Progress.h"

using Lobby = Visit;

TEST_F(Lobby, ShowsTheSeasonsTimeUntilItsLastWeek) {
  struct Case {
    int days, hours, minutes;
    const char *number, *unit;
  };
  for (const Case& c : {Case{8, 200, 10021, "8", "days"}, Case{8, 24, 10021, "24", "hours"}, Case{6, 167, 10020, "", ""}}) {
    const Body state{{"remainingDays", c.days}, {"remainingHours", c.hours}, {"remainingMinutes", c.minutes}, {"season", 1}};
    server.answer(command::seasonState, [state](const Json&) { return Body{{"status", "ok"}, {"result", state}}.text(); });
    open("Menu");
    ASSERT_TRUE(comes([&] { return label("seasonNo") == "1"; }));
    EXPECT_EQ(label("seasonLeft"), c.number);
    EXPECT_TRUE(*c.unit ? bool(findText(c.unit)) : !findText("left"));
  }
}

TEST_F(Lobby, ShowsASeasonsEndOnce) {
  server.world.season = 5;
  server.refuse(command::seasonState);
  open("Menu");
  pass(1);
  EXPECT_EQ(popups(), 0u);

  server.answer(command::seasonState, {});
  for (size_t expected : {1, 0}) {
    open("Menu");
    ASSERT_TRUE(comes([&] { return popups() > 0 || label("seasonNo") == "5"; }));
    EXPECT_EQ(popups(), expected);
  }

  server.answer(command::seasonState, [](const Json&) { return R"({"status":"ok","result":{}})"; });
  open("Menu");
  pass(1);
  EXPECT_EQ(UserSettings::getInstance()->season, 5);
}

TEST_F(Lobby, ShowsSeasonAndPlayersOnlineThoughTheServerWasSilentAtFirst) {
  server.answerBytes(command::playersOnline, [](const Json&) { return ByteWriter().i32(1250).take(); });
  open("Store");
  for (const bool silent : {true, false}) {
    for (const int number : {int(Session::JoinLobby), command::seasonState}) server.mute(number, silent);
    if (silent) open("Menu");
    pass(20);
  }
  EXPECT_EQ(label("seasonNo"), "1");
  EXPECT_EQ(label("onlineCount"), "1250");
}

TEST_F(Lobby, ALateSeasonOpensNoCampaignOverTheRooms) {
  server.world.subject<standin::Events>().announce({.type = "openBag"});
  bool fetched = false;
  EventManager::getInstance()->fetchEvents(true, [&] { fetched = true; });
  ASSERT_TRUE(comes([&] { return fetched; }));
  server.mute(command::seasonState);
  open("Menu");
  closeAll();
  MenuScene::openRooms();
  server.mute(command::seasonState, false);
  pass(20);
  EXPECT_EQ(popups(), 1u);
  closeAll();
  EXPECT_EQ(label("seasonNo"), "1");
}

TEST_F(Lobby, AsksForNewsEveryQuarterOfAnHour) {
  for (auto [minutesLater, asked] : {std::pair{0, 1}, {10, 1}, {6, 2}}) {
    date(engine::epochSeconds() + minutesLater * 60);
    open("Menu");
    EXPECT_TRUE(sees("Welcome"));
    EXPECT_EQ(server.times(command::newsLine), asked);
  }
  server.answer(command::newsLine, [](const Json&) { return R"({"news":7})"; });
  date(engine::epochSeconds() + 16 * 60);
  open("Menu");
  EXPECT_TRUE(hears(command::newsLine, 3));
  pass(1);
  open("Menu");
  EXPECT_TRUE(sees("Welcome"));
}

TEST_F(Lobby, ShowsTheNewsThoughTheLastVisitEndedBeforeTheyCame) {
  server.mute(command::newsLine);
  open("Menu");
  open("Splash");
  server.mute(command::newsLine, false);
  open("Menu");
  EXPECT_TRUE(sees("Welcome"));
}

TEST_F(Lobby, OpensTheRoomsThatALinkNames) {
  d->match.roomType = leagueId::star;
  open("Menu", {{"openPenalty", "OK"}, {"openPlay", "OK"}});
  EXPECT_EQ(popups(), 1u);
  tap("Okay");
  EXPECT_TRUE(sees("Entrance Cost"));
  pass(1);
  EXPECT_FALSE(findText("Amateur"));  // the list begins on the named card, not the first

  d->features["specialRooms"] = false;
  open("Menu", {{"openPlaySpecial", "OK"}});
  EXPECT_EQ(popups(), 0u);
  EXPECT_FALSE(findText("Special Rooms"));

  open("Menu");
  EXPECT_EQ(d->match.roomType, 0);
  open("Modes");
  MenuScene::openRooms();
  EXPECT_EQ(popups(), 0u);
}

TEST_F(Lobby, TheOwnCardShowsWhatTheServerKnowsByNow) {
  auto& ada = server.player();
  ada.skills = {{"move", 2}, {"jump", 3}, {"kick", 4}, {"scale", 5}};
  bool known = false;
  PlayerSkillManager::getInstance()->fetchData([&] { known = true; });
  ASSERT_TRUE(comes([&] { return known; }));
  open("Menu");
  ada.points = 5555;
  std::tie(ada.wins, ada.losses, ada.draws, ada.average) = std::tuple(31, 32, 33, 34);
  ASSERT_TRUE(sees("5.555"));
  float left = 0;
  for (const char* count : {"31", "32", "33", "34"}) {
    const float x = findText(count)->toScreen({}).x;
    EXPECT_GT(x, left) << count;
    left = x;
  }
  const auto* card = static_cast<PlayerProfileCard*>(find("cardStats")->parent());
  for (int skill = 0; skill < 4; ++skill) EXPECT_EQ(card->skillLevelLabels[size_t(skill)]->text(), to_string(skill + 2));

  tap("speed");
  tap("levelDown");  // in the last row, that of the size
  EXPECT_TRUE(comes([&] { return card->skillLevelLabels[3]->text() == "4"; }, 10));
}

TEST_F(Lobby, BarAndCardLeadOn) {
  open("Menu");
  for (const auto& [part, shown] : {std::pair{"gold", "packet0"}, {"fans", "Player Name"}, {"cardStats", "Season Rank"}}) {
    tap(part);
    EXPECT_TRUE(sees(shown)) << part;
    closeAll();
  }
  tap("cardFigure");
  EXPECT_TRUE(arrivesOn(pages::Store));
}

TEST(LobbyBar, LeavesRoomForTheExitInANarrowFrame) {
  FakeServer server;
  Play t(&server, {.size = {600, 480}});
  t.open("Menu");
  EXPECT_LE(t.find("exit")->box().right(), t.find("store")->box().x);
}

TEST_F(Lobby, AnEventShowsItsPictureAndLeadsToItsRoom) {
  server.answer(command::runningEvent, [](const Json&) {
    return standin::ok({{"eventType", "eventRoom"}, {"remainingSeconds", 999}, {"image-hd", "campaign/event.jpg"}}).payload;
  });
  bool fetched = false;
  EventManager::getInstance()->fetchEvents(true, [] {});  // takes the login's answer, which may still be on its way
  EventManager::getInstance()->fetchEvents(true, [&] { fetched = true; });
  ASSERT_TRUE(comes([&] { return fetched; }));
  open("Menu");
  ASSERT_TRUE(sees("campaign"));
  closeAll();
  tap("startMatch");
  EXPECT_TRUE(comes([&] {
    const Node* room = findText("Event Room");
    return room && std::abs(room->toScreen({}).x - .5_w) < 5;
  }));
}

TEST_F(Lobby, TheBackKeyClosesAPopupAndThenLeadsHome) {
  open("Menu");
  tap("Start Match");
  EXPECT_TRUE(reported("Rooms Tab"));
  ASSERT_TRUE(comes([&] { return popups() == 1 && !find("loading"); }));
  back();
  EXPECT_EQ(d->pageState, pages::Menu);
  back();
  EXPECT_TRUE(arrivesOn(pages::Modes));
}

TEST_F(Lobby, OutlivesTheMonkey) {
  server.world.seed();
  letMonkeyLoose(*this, {.server = &server, .open = [] { delegate()->page("Menu"); }});
}
