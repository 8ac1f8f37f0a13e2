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
};
