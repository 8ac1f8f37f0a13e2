#include "standin/Teams.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/Testing.h"
#include "standin/FakeServer.h"
#include "standin/MatchCommands.h"
#include "standin/Matches.h"
#include "teams/chat/Commands.h"
#include "teams/chat/MessageBodies.h"
#include "teams/service/Commands.h"

namespace standin {
namespace {

// Ada's team, with Bob connected to its wall.
struct StandInTeam : testing::Test {
  StandInTeam() {
    teams.admit(club, server.player("bob"));
    bobsWall.ask(say::joinMatch, {{"iid", server.player("bob").idText() + "_" + std::to_string(club.id)}});
  }
  Json latestOnWall() { return bobsWall.latest(command::wallChanged); }

  engine::TestApp t{engine::TestApp::Options{.pictures = false}};
  FakeServer server;
  Teams& teams = server.world.subject<Teams>();
  Person& ada = server.as("ada");
  Person& bobsWall = server.as("bob", Line::Chat);
  Club& club = teams.found(server.player("ada"), "Big Heads");
};

TEST_F(StandInTeam, HearsWhoFollowsACaptainWhoLeaves) {
  ada.ask(command::teamMembership, {{"action", "remove"}, {"clanid", club.id}, {"userid2", ada.player}});
  const Json news = latestOnWall().object(InfoMessageStruct::key);
  EXPECT_EQ(news.text("userName"), "bob");
  EXPECT_EQ(news.number("type"), int(InfoMessageType::CaptainAssigned));
}

TEST_F(StandInTeam, SeesTheResultOfItsOwnMatchAlsoIfAResidentHasWon) {
  enum { requestMatch = 5800, matchAgreed = 5804 };
  Player& resident = server.player("Greta");
  resident.resident = true;
  resident.presence = Presence::Online;
  teams.admit(club, resident);
  ada.ask(requestMatch, {{"fid", 0}});
  ASSERT_TRUE(t.until([&] { return ada.times(matchAgreed) == 1; }, 12));
  ada.ask(say::joinMatch, {{"id", "game"}, {"iid", ada.latest(matchAgreed).text("iid")}});
  ada.ask(say::ready);
  ada.ask(say::leaveMatch);
  const Json news = latestOnWall();
  EXPECT_EQ(news.text("messageDetail.playerInfo.userName"), "Greta");
  EXPECT_EQ(news.text("matchResult.opponentInfo.userName"), "ada");
  EXPECT_EQ(news.number("matchResult.myScore"), 3);
}

TEST_F(StandInTeam, BeginsWithAWallOfItsOwn) {
  Person &eve = server.as("eve"), &wall = server.as("eve", Line::Chat);
  for (const char* name : {"First", "Second"}) {
    eve.ask(command::saveTeam, {{"name", name}});
    const std::string team = std::to_string(server.player("eve").team.id);
    wall.ask(say::joinMatch, {{"iid", server.player("eve").idText() + "_" + team}});
    EXPECT_EQ(wall.ask(command::fetchWall).whole.array("result").size(), 2u) << name;
    eve.ask(command::teamMembership, {{"action", "remove"}, {"clanid", team}, {"userid2", eve.player}});
  }
}

TEST(StandInWeekend, BeginsUnplayedForAMemberWhoHasSignedUp) {
  FakeServer server;
  server.world.seed();
  server.as("ada").ask(101, {{"username", "grace"}});
  Teams& teams = server.world.subject<Teams>();
  teams.admit(*teams.of(server.player("ada")), server.player("grace"));
  server.world.shiftToWeekend();
  for (int weekend = 0; weekend < 3; ++weekend, server.world.shift(7 * 86400))
    EXPECT_EQ(server.as("grace").ask(command::teamMatchesPage).result.number("user.matchLeftCount"), 20);
}

TEST(StandInWall, IsAnsweredByMoreThanOneOfTheDemonstration) {
  engine::TestApp t({.pictures = false});
  FakeServer server;
  server.world.seed();
  Person& ada = server.as("ada", Line::Chat);
  ada.ask(say::joinMatch, {{"iid", server.player("ada").idText() + "_" + std::to_string(server.player("ada").team.id)}});
  std::set<std::string> voices;
  for (int i = 0; i < 12; ++i) {
    ada.ask(command::writeOnWall, {{ChatStruct::key, Body{{"text", "Hello"}}}});
    server.world.shift(10);
    voices.insert(ada.latest(command::wallChanged).text("messageDetail.playerInfo.userName"));
  }
  EXPECT_GT(voices.size(), 2u);
}

}  // namespace
}  // namespace standin
