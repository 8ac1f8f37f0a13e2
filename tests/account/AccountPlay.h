#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "account/Api.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Keys.h"
#include "platform/Activity.h"

// The game, with the moves that the screens of the account and the settings ask for.
struct AccountPlay : Play {
  using Play::Play;

  bool see(const std::string& text) {
    const bool seen = comes([&] { return findText(text) && !find("loading"); }, 40);
    step(10);  // what springs open
    return seen;
  }
  void choose(const std::string& text) {
    ASSERT_TRUE(see(text)) << text;
    tap(findText(text));
    step(10);
  }
  void use(const std::string& name) {
    ASSERT_TRUE(comes([&] { return find(name); })) << name;
    step(10);
    tap(find(name));
    step(10);
  }
  void dismiss(const std::string& message) {
    ASSERT_TRUE(see(message)) << message;
    choose("Okay");
  }
  void fill(const std::string& hint, const std::string& text) {
    choose(hint);
    type(text);
    type("\n");
    step(20);
  }
  void back() {
    key(engine::keycode::back, true);
    key(engine::keycode::back, false);
    step(10);
  }
  void openSetting(const std::string& caption) {
    if (!find(caption)) openSettings();
    use(caption);
  }
  bool arrive(const char* page) {
    return comes([&] { return delegate()->currentPageName == page && !delegate()->pageSwitching; }, 40);
  }

  // The texts that the activity was given at that place, since the last look.
  static std::vector<std::string> told(const std::string& method, size_t place = 0) {
    std::vector<std::string> texts;
    std::erase_if(platform::activity().calls, [&](const platform::Call& call) {
      if (call.name != method) return false;
      const platform::Value& value = call.args.at(place);
      texts.push_back(std::holds_alternative<int>(value) ? std::to_string(std::get<int>(value)) : std::get<std::string>(value));
      return true;
    });
    return texts;
  }
};
using Texts = std::vector<std::string>;
