#include "Monkey.h"
#include "Visit.h"
#include "game/hud/Api.h"
#include "game/live/Api.h"
#include "game/page/Api.h"
#include "game/skills/Api.h"
#include "rooms/hosted/Api.h"
#include "standin/Matches.h"
#include "standin/Person.h"
#include "ui/lists/CustomScrollNode.h"

namespace {

struct Live : Visit {
  Live() { d->features["playerRooms"] = true; }

  void list(const std::string& result) {
    server.answer(command::liveList, [result](const Json&) { return R"({"result":)" + result + "}"; });
  }
  void listMany(int rooms, int matches, const std::string& prefix = "Room") {
    std::vector<Body> waiting, running;
    for (int i = 1; i <= rooms; ++i) waiting.push_back({{"id", i}, {"name", sformat("%s %i.", prefix, i)}});
    for (int i = 1; i <= matches; ++i) running.push_back({{"id", i}, {"p1", Body{{"username", sformat("Host %i.", i)}}}});
    list(Body{{"rooms", waiting}, {"matches", running}}.text());
  }
};

}  // namespace

TEST_F(Live, TheBoardHasTenRowsAndKeepsThemThroughBadReplies) {
  listMany(3, 20);
  open("Menu");
  ASSERT_TRUE(sees("Host 7."));
  EXPECT_FALSE(findText("Host 8."));
  EXPECT_TRUE(findText("0/2"));

  list("7");
  ASSERT_TRUE(hears(command::liveList, server.times(command::liveList) + 2));
  EXPECT_TRUE(findText("Room 3."));
  list("{}");
  EXPECT_TRUE(sees("No matches right now"));
}

TEST_F(Live, TellsTheRulesOfRoomsAndTheStateOfMatches) {
  list(R"({"rooms":[{"name":"Den","owner":{"username":"bob"},"mode":"bomb","timed":true,"goalLimit":5,"stadium":2,"players":2}],
           "matches":[{"s1":2,"s2":1,"golden":true,"second":95,"room":"abc"},{"id":5000000000,"second":31,"watch":true}]})");
  openLiveMatches();
  ASSERT_TRUE(sees("1 room waiting, 2 matches being played"));
  for (const char* text : {"bob  -  Bomb - 90 sec - First to 5 goals - Large", "2 - 1", "Golden Goal  -  abc", "Not watchable", "31'"})
    EXPECT_TRUE(findText(text)) << text;
  tap("Full");
  tap("Watch");
  ASSERT_TRUE(hears(command::watchMatch, 1));
  EXPECT_NE(server.latest(command::watchMatch).dump().find("5000000000"), std::string::npos);
  EXPECT_EQ(server.times(command::joinRoom), 0);
}

TEST_F(Live, DoesNotJumpUnderTheFinger) {
  listMany(200, 0);
  openLiveMatches();
  ASSERT_TRUE(sees("Room 1."));
  awaitPopup();
  const auto* rows = static_cast<CustomScrollNode*>(find("liveList"));
  const Vec2 grip = findText("Join")->toScreen({});
  press(grip);
  step();
  drag(grip + Vec2{0, .3_h});
  listMany(200, 0, "Hall");
  ASSERT_TRUE(hears(command::liveList, server.times(command::liveList) + 2));
  EXPECT_FALSE(findText("Hall"));

  const float scrolled = rows->content->pos().y;
  release();
  ASSERT_TRUE(sees("Hall 5."));
  EXPECT_NEAR(rows->content->pos().y, scrolled, 1);
  EXPECT_LT(rows->content->children().size(), 12u);
  EXPECT_EQ(server.times(command::joinRoom), 0);
}

TEST_F(Live, JoinsALockedRoomAtTheSecondTry) {
  ASSERT_TRUE(server.as("bob").ask(command::createRoom, {{"name", "Den"}, {"password", "sesame"}, {"rules", Body{}}}).ok);
  openLiveMatches();
  const auto tryWith = [&](const char* password) {
    tap("Join");
    ASSERT_TRUE(sees("This room has a password:"));
    awaitPopup();
    tap(engine::frame() / 2 - Vec2{0, 24_u});
    type(password);
    tap("Join");
  };
  tryWith("wrong");
  ASSERT_TRUE(sees("Okay"));
  EXPECT_FALSE(PlayerRooms::getInstance()->inRoom());
  tap("Okay");

  tryWith("sesame");
  ASSERT_TRUE(comes([] { return PlayerRooms::getInstance()->inRoom(); }));
  EXPECT_FALSE(find("liveList"));
  EXPECT_EQ(popups(), 1u);
}

TEST_F(Live, LeadsFromTheBoardIntoWatching) {
  server.player("eve").resident = server.player("max").resident = true;  // they start without a handshake
  server.matches().make({.players = {server.player("eve").id, server.player("max").id}});
  open("Menu");
  tap("liveBoard");
  tap("Watch");
  ASSERT_TRUE(arrivesOn(pages::Game));
  EXPECT_TRUE(d->match.spectating);
}

TEST_F(Live, SaysWhenARoomIsGone) {
  listMany(1, 0);
  server.answer(command::joinRoom, [](const Json&) { return R"({"status":"ok"})"; });
  openLiveMatches();
  tap("Join");
  EXPECT_TRUE(sees("The room is gone."));
  EXPECT_FALSE(find("loading"));
}

TEST_F(Live, OutlivesTheMonkey) {
  server.world.seed();
  letMonkeyLoose(*this, {.server = &server, .open = openLiveMatches});
}
