#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "standin/FakeServer.h"
#include "Play.h"
#include "core/Delegate.h"
#include "core/GameApp.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "engine/Testing.h"
#include "net/ServerSettings.h"

// The game before the home page, with the stand-in server, where Ada has an account.
struct Startup : testing::Test {
  explicit Startup(const std::string& address = "") : server(address) {
    if (!address.empty()) serverSettings().address = address;
    server.addPlayer("ada", "Secret7");
  }
  void begin(engine::TestApp::Options options = {}) {
    t = std::make_unique<engine::TestApp>(app, options);
    t->step(3);
  }
  void shot(const std::string& name) { t->keepPicture(prefix + name); }
  bool soon(const std::function<bool()>& done) { return comes(*t, done); }
  bool see(const std::string& text) {
    const bool seen = soon([&] { return t->findText(text); });
    if (seen) t->step(15);  // what springs open
    return seen;
  }
  void tap(const std::string& text) {
    ASSERT_TRUE(see(text)) << text;
    t->tap(t->findText(text));
  }
  bool arrive(const char* page) {
    return soon([&] { return delegate()->currentPageName == page && !delegate()->pageSwitching; });
  }

  // From the server list to the title.
  void connect() {
    tap("Stand-in");
    ASSERT_TRUE(see(tr("Tap to play")));
  }
  void tapTitle() { t->tap(engine::frame() * .8f); }

  GameApp app;
  FakeServer server;
  std::unique_ptr<engine::TestApp> t;
  std::string prefix;
};
