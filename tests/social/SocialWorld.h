// A player who is logged in to the demonstration's world, with the moves that the social screens ask for.
#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "platform/Activity.h"
#include "standin/answers/News.h"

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
  std::string idOf(const std::string& name) { return server.player(name).idText(); }
};
