#pragma once

#include <gtest/gtest.h>

#include "core/Fonts.h"
#include "core/Page.h"
#include "engine/Files.h"
#include "engine/Testing.h"
#include "ui/popups/Popup.h"

struct Blank : Page {
  void build() override {}
  void onBack() override { ++backs; }
  int backs = 0;
};

// A test that begins on a blank page, with the game's fonts and pictures.
struct Stage : testing::Test, engine::App {
  explicit Stage(engine::TestApp::Options options = {}) : t(*this, options) {
    Popup::onPageChanged();
    t.step(2);
  }
  bool onStart() override {
    engine::searchPaths({"", "texture", "audio", "particle"});
    engine::pictureScale(2);
    registerFonts();
    engine::showPage(engine::make<Blank>());
    return true;
  }
  static Blank& page() { return static_cast<Blank&>(*engine::page()); }
  static Node* content() { return page().content(); }
  engine::TestApp t;
};
