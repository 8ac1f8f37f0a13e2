#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "Play.h"
#include "core/Delegate.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/page/KeyBindings.h"
#include "game/page/Match.h"
#include "rooms/cups/Api.h"

// What a player can choose for a match against the computer.
struct CustomMatch {
  int difficulty = 5;
  std::optional<RoomFeature> feature{};
  int constraint = 0, goal = 0;
  match::Rules rules{};
  std::string powerMode{};
  bool largeStadium = false;
  int powerSlots = 0;
};

// The game in a match against the computer: offline, or logged in at the server.
class PlayedMatch : public Play {
 public:
  explicit PlayedMatch(Options options = {.pictures = false}, FakeServer* server = nullptr) : Play(server, std::move(options)) {}

  static void launch(const CustomMatch& custom) {
    ZebCupManager::getInstance()->gotoCustomMatch(custom.difficulty, custom.feature ? int(*custom.feature) : -1, custom.constraint,
                                                  custom.goal, custom.rules, custom.powerMode, custom.largeStadium, custom.powerSlots, 1,
                                                  false);
  }
  void begin(const CustomMatch& custom = {}) {
    launch(custom);
    answer("Start");
    reachKickOff();
  }
  void answer(const std::string& button) {
    ASSERT_TRUE(comes([&] { return !delegate()->pageSwitching && Game::current() && findText(button); })) << button;
    step(10);
    tap(findText(button));
  }
  void reachKickOff() {
    ASSERT_TRUE(until([&] { return match().context.matchStarted; }, 30));
  }

  Match& match() { return Game::current()->match(); }
  PlayerActor& me() { return *match().stage.myPlayer(); }
  PlayerActor& rival() { return *match().stage.opponent(); }
  float ahead() { return forward(match().context.mySide); }
  int ownGoals() { return match().context.score(match().context.mySide); }
  int rivalGoals() { return match().context.score(match().context.opponentSide()); }
  int heard(const std::string& part) const {
    return int(std::ranges::count_if(played(), [&](const std::string& name) { return name.find(part) != std::string::npos; }));
  }

  void hold(KeyAction action, bool down = true) { key(KeyBindings::get(action), down); }
  void hit(KeyAction action) {
    hold(action);
    hold(action, false);
  }

  // Lets time pass while the computer's player does nothing, because it waits after each `reset`.
  void idle(int frames, float dt = 1 / 60.f) {
    while (frames-- > 0) {
      match().computer.offlineAI->reset();
      step(1, dt);
    }
  }
  void parkBall(Vec2 at = {0, 120}) {
    match().ball.launch({at.x, at.y});
    match().ball.frozen = true;
  }
  void shootInto(int goalSide) {
    match().ball.frozen = false;
    match().ball.launch({.x = -forward(goalSide) * (218 + match().context.stadiumExtraSize.x), .y = -55, .vx = -forward(goalSide) * 8});
    idle(3);
  }
  void scoreGoal() { shootInto(match().context.opponentSide()); }
  void concedeGoal() { shootInto(match().context.mySide); }
};

// Plays the user's side, thinking like the computer's player. `step` reports which controls to press and release.
class Autopilot {
 public:
  Autopilot(Match& match, float mistakes) : match_(match) {
    mind_.humanSide = match.context.opponentSide();
    mind_.stadiumExtra = match.context.stadiumExtraSize;
    mind_.setMistakeFrequency(mistakes);
    mind_.scale1 = mind_.scale2 = mind_.botGoalScale = mind_.humanGoalScale = 1;
    mind_.reset();
  }

  void step(const std::function<void(Button, bool down)>& change) {
    if (match_.context.resetFrames == 60) mind_.reset();
    const PlayerActor* own = match_.stage.myPlayer();
    const MatchBody& other = match_.stage.opponent()->body;
    mind_.ballX = match_.ball.x;
    mind_.ballY = match_.ball.y;
    mind_.ballVX = match_.ball.vx;
    mind_.ballVY = match_.ball.vy;
    mind_.botX = own->body.x;
    mind_.botY = own->body.y;
    mind_.botFrozen = own->isFrozen();
    mind_.botWarned = own->body.warned;
    mind_.humanX = other.x;
    mind_.humanY = other.y;
    mind_.step(1);
    const std::array wanted{mind_.intentLeft, mind_.intentRight, mind_.intentJump, mind_.intentKick, mind_.intentLowKick};
    for (size_t i = 0; i < wanted.size(); ++i)
      if (std::exchange(held_[i], wanted[i]) != wanted[i]) change(allButtons[i], wanted[i]);
  }

 private:
  Match& match_;
  OfflineAI mind_;
  std::array<bool, 5> held_{};
};
