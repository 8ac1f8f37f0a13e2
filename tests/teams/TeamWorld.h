// The demonstration's teams on a weekday, and a player at home in it.
#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "standin/Teams.h"
#include "teams/Api.h"
#include "ui/PopupManager.h"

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
  bool shows(std::string_view text) {
    return comes([&] { return findText(text); });
  }
  bool reachesWall() {  // with its chat connected
    return comes([&] { return find("send"); }, 60);
  }
  void touch(Node* node) {
    ASSERT_TRUE(node);
    tap(node);
    step(20);
  }
  static size_t popups() { return PopupManager::getInstance()->openStack().size(); }

  TeamManager& teams = *TeamManager::getInstance();
};
