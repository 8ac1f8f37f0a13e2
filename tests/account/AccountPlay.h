#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "account/settings/Api.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "platform/Activity.h"

// The game, with the moves that the screens of the account and the settings ask for.
struct AccountPlay : Play {
  using Play::Play;

  void openSetting(const std::string& caption) {
    if (!find(caption)) openSettings();
    tap(caption);
  }
  void fillByLetters(std::string_view field, std::string_view text) {  // `fill` pastes
    tap(field);
    for (const std::string& letter : characters(text)) type(letter);
    type("\n");
    step(10);
  }
  void logInByHand(const std::string& name, const std::string& password) {  // from the title
    tap("Tap to play");
    tap("Log In");
    fill("Username", name);
    fillByLetters("Password", password);
    tap("Sign In");
    ASSERT_TRUE(arrivesOn(pages::Modes));
  }

  // The argument at `place` of each call of `method` that the activity has got since the last look, as text.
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
