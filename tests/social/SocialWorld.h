// A player at home in the demonstration, with the moves that the social screens ask for.
#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "platform/Activity.h"
#include "social/Api.h"
#include "standin/answers/News.h"
#include "ui/PopupManager.h"

// In place of the home page, whose offers and wheel would spring up over the screens under test.
struct QuietPage : Page {
  void build() override {}
};

struct SocialServer {
  SocialServer() { server.world.seed(); }
  FakeServer server;
};

struct SocialWorld : SocialServer, Play {
  explicit SocialWorld(const std::string& name = "ada", Options options = {.pictures = false}) : Play(server, name, options) {
    engine::showPage(engine::make<QuietPage>());
    step(5);
  }
  void closeAll() {
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
    step();
  }
  void pass(float seconds) {
    comes([] { return false; }, seconds);
  }
  bool shows(std::string_view text) {
    return comes([&] { return findText(text); });
  }
  bool hears(int command, int times = 1) {
    return comes([&] { return server.times(command) >= times; });
  }
  // A node by its name, or else by its text; once it has come to rest.
  void touch(std::string_view what) {
    auto node = [&] { return find(what) ? find(what) : findText(what); };
    ASSERT_TRUE(comes([&] { return node(); })) << what;
    step(40);
    ASSERT_TRUE(node()) << what;
    tap(node());
    step(15);
  }
  void scroll(float by, float x = .5_w) {
    press(Vec2{x, .35_h});
    for (int i = 1; i <= 6; ++i) {
      drag(Vec2{x, .35_h + by * float(i) / 6});
      step();
    }
    step(10);
    release();
    step(5);
  }
  bool scrollTo(std::string_view text, float by, float x = .5_w) {
    return comes(
        [&] {
          if (findText(text)) return true;
          scroll(by, x);
          return false;
        },
        2);
  }
  static size_t popups() { return PopupManager::getInstance()->openStack().size(); }
  std::string idOf(const std::string& name) { return server.player(name).idText(); }
};
