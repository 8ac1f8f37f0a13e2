#include "standin/Teams.h"

#include <gtest/gtest.h>

#include "engine/Testing.h"
#include "standin/FakeServer.h"
#include "standin/MatchCommands.h"
#include "teams/chat/Commands.h"
#include "teams/chat/MessageBodies.h"
#include "teams/service/Commands.h"

namespace standin {
namespace {

// Ada's team, at whose wall Bob stands.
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

}  // namespace
}  // namespace standin
