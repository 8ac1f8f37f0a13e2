// A player on the home page, in tests that set the stand-in's wheel, bag and event.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "Play.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "core/UserSettings.h"
#include "progress/events/Api.h"
#include "progress/wheel/Api.h"
#include "standin/answers/Progress.h"
#include "store/boosters/Api.h"

struct WinnersServer {
  FakeServer server;
};

struct Winner : WinnersServer, Play {
  explicit Winner(Options options = {}) : Play(&server, asWished(std::move(options))) {
    step(60);
    closeAll();
  }

  standin::Wheel& wheels() { return server.world.subject<standin::Wheel>(); }
  standin::Bags& bags() { return server.world.subject<standin::Bags>(); }
  standin::Events& events() { return server.world.subject<standin::Events>(); }
  standin::Money money() { return server.player().money(); }
  static standin::Money shownMoney() { return {UserSettings::getInstance()->getGold(), UserSettings::getInstance()->getDiamond()}; }

  bool agreesWithServer() {
    return comes([&] { return shownMoney() == money(); });
  }
  bool knowsOf(Booster booster) {
    return comes([=] { return SpecialProductManager::getInstance()->getX2TimeLeft(booster) > 0; }, 10);
  }
  void skip(double seconds) { sleep(seconds); }  // for both sides: the server's clock runs on from the game's
  void announce(standin::Events::Event event) {
    events().announce(std::move(event));
    fetchEvents();
  }
  void fetchEvents() {
    bool fetched = false;
    EventManager::getInstance()->fetchEvents(true, [&] { fetched = true; });
    ASSERT_TRUE(comes([&] { return fetched; }));
  }

 private:
  static Options asWished(Options options) {  // PICTURES_WIDTH and PICTURES_LANGUAGE are for `keepPicture`
    if (const char* width = std::getenv("PICTURES_WIDTH")) options.size.x = float(std::atoi(width));
    if (const char* language = std::getenv("PICTURES_LANGUAGE")) options.language = language;
    return options;
  }
};
