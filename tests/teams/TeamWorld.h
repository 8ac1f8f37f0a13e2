// The teams of the demonstration on a weekday, and a player on the home page.
#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "standin/Teams.h"
#include "teams/service/Api.h"

struct TeamServer {
  TeamServer() {
    while (server.world.weekend()) server.world.shift(86400);
    server.world.seed<standin::Teams>();
  }
  FakeServer server;
  standin::Teams& clubs = server.world.subject<standin::Teams>();
};

struct TeamWorld : TeamServer, Play {
  explicit TeamWorld(const std::string& name = "ada", Options options = {}) : Play(server, name, options) {}
  bool refresh() {
    bool done = false;
    teams.fetchTeamData(true, [&] { done = true; });
    return comes([&] { return done; });
  }
  bool reachesWall() {  // with its chat connected
    return comes([&] { return find("send"); });
  }

  TeamManager& teams = *TeamManager::getInstance();
};
