// A player logged in at the stand-in, and the few words that tests of the menus need.
#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/Words.h"
#include "engine/Label.h"
#include "platform/Activity.h"
#include "ui/popups/PopupManager.h"

struct Visit : testing::Test {
  FakeServer server;
  Play t{&server};
  Delegate* d = delegate();

  void pass(float seconds) {
    t.comes([] { return false; }, seconds);
  }
  bool sees(const std::string& text) {
    return t.comes([&] { return t.findText(text); });
  }
  bool hears(int command, int times) {
    return t.comes([&] { return server.times(command) >= times; });
  }
  bool arrivesOn(int page) {
    return t.comes([&] { return d->pageState == page && !d->pageSwitching; });
  }
  void go(const std::string& page, const std::map<std::string, std::string>& params = {}) {
    d->page(page, params, false);
    ASSERT_TRUE(t.until([&] { return !d->pageSwitching; }));
  }
  void tap(Node* node) {  // once popups have sprung open, and a press is taken again
    ASSERT_TRUE(node);
    t.step(20);
    t.tap(node);
  }
  void pressBack() {
    constexpr int backKey = 6;
    t.key(backKey, true);
    t.key(backKey, false);
    t.step(2);
  }
  std::string label(std::string_view name) {
    const auto* found = dynamic_cast<Label*>(t.find(name));
    return found ? found->text() : "";
  }
  static size_t popups() { return PopupManager::getInstance()->openStack().size(); }
  static bool reported(const std::string& action) {
    return std::ranges::any_of(platform::activity().calls, [&](const platform::Call& call) {
      return call.name == "reportGAIEvent" && call.args.at(1) == platform::Value(action);
    });
  }
};
