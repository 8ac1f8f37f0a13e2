// A player logged in at a server of his own, as the fixture of tests that play in the menus.
#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/Words.h"
#include "platform/Activity.h"

struct Visit : testing::Test, OwnServer, Play {
  explicit Visit(Options options = {}) : Play(&server, std::move(options)) {}

  static bool reported(const std::string& action) {
    return std::ranges::any_of(platform::activity().calls, [&](const platform::Call& call) {
      return call.name == "reportGAIEvent" && call.args.at(1) == platform::Value(action);
    });
  }

  Delegate* d = delegate();

  // Former names, for tests that are under way.
  Play& t = *this;
  using Play::tap;
  void tap(Node* node) {
    ASSERT_TRUE(node);
    step(20);
    Play::tap(node);
  }
  void go(const std::string& page, const std::map<std::string, std::string>& params = {}) { open(page, params); }
  void pressBack() { back(); }
};
