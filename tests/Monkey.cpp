#include "Monkey.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <random>

#include "Sight.h"
#include "WayHome.h"
#include "core/Delegate.h"
#include "core/Words.h"
#include "engine/Keys.h"
#include "platform/Activity.h"
#include "standin/FakeServer.h"
#include "standin/Garble.h"

namespace {

constexpr float frameTime = 1 / 20.f;

const char* const words[] = {
    "a", "ada", "bob", "12345", " ", "-1", "%s%n", "\"}\\", "ğüşİöç", "مرحبا", "🙂", "a@b.cd", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};
const char* const wildValues[] = {"0",    "-1",   "99999",  "2147483647", "-2147483648", "1e300", "null",
                                  "true", "\"\"", "\"-7\"", "\"%s\"",     "[]",          "{}",    "[[],7]"};

int setting(const char* name, int other) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : other;
}

class Dice {
 public:
  explicit Dice(uint32_t seed) : source_(seed) {}
  int operator()(size_t n) { return int(source_() % n); }

 private:
  std::mt19937 source_;
};

// Makes the server misbehave. It has random numbers of its own, so that one request more doesn't change all later moves of the monkey.
class Meddler {
 public:
  explicit Meddler(const Monkey& monkey) : server_(monkey.server), faultPercent_(monkey.faultPercent), roll(~monkey.seed) {}

  void begin() {
    if (server_) server_->meddler = [this](int, const auto& honest) { return meddle(honest); };
  }
  void end() {
    if (server_) server_->meddler = {};
  }
  void dropLines() {
    if (roll(5) == 0) server_->forgetSessions();
    server_->drop();
  }
  bool hasGarbled() const { return garbled_; }

 private:
  standin::Answer meddle(const std::function<standin::Answer()>& honest) {
    if (roll(100) >= faultPercent_) return honest();
    const int which = roll(10);
    if (which < 3) return standin::refusal(roll(2) ? "Not now" : "Server is busy");
    standin::Answer answer = honest();
    if (which < 6) {
      answer.delay = float(1 + roll(40)) / 10;
    } else if (which < 8) {
      garbled_ = true;
      answer.payload = answer.kind == standin::Answer::Text ? garble(Json::parse(answer.payload)) : answer.payload.substr(0, 1);
    } else if (which == 8) {
      server_->drop();
    } else {
      answer.kind = standin::Answer::Nothing;
    }
    return answer;
  }

  // Still JSON, but some members are gone or of another kind.
  std::string garble(const Json& message) {
    return standin::rewritten(message, [this](const standin::Member& member) -> std::optional<std::string> {
      if (!member.isItem && roll(16) == 0) return "";
      if (member.value.text("").starts_with("127.")) return {};  // leaves addresses alone, because the game would connect to a garbled one
      if (roll(8) == 0) return wildValues[roll(std::size(wildValues))];
      return {};
    });
  }

  FakeServer* const server_;
  const int faultPercent_;
  Dice roll;
  bool garbled_ = false;
};

class Rampage {
 public:
  Rampage(engine::TestApp& t, Monkey monkey) : t_(t), monkey_(std::move(monkey)), meddler_(monkey_), roll(monkey_.seed) {}

  std::set<std::string> run() {
    do {
      goOut(monkey_.outing ? std::min(monkey_.outing, monkey_.moves - moves_) : monkey_.moves);
      findWayHome(t_);
    } while (moves_ < monkey_.moves && !testing::Test::HasFailure());
    if (meddler_.hasGarbled()) t_.missing();  // clears the list, because garbled numbers name pictures that don't exist
    return seen_;
  }

 private:
  void goOut(int moves) {
    engine::fire(monkey_.open);
    meddler_.begin();
    for (int i = 0; i < moves && !testing::Test::HasFailure(); ++i, ++moves_) {
      if (monkey_.open && onBareHomePage()) monkey_.open();
      lookAround();
      move();
      t_.step(1 + (roll(8) ? roll(8) : 40), frameTime);
    }
    meddler_.end();
  }

  static bool onBareHomePage() { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching && !sight::frontPopup(); }

  // Prints the path at once, because after a sanitizer's report it would be too late.
  void lookAround() {
    for (const std::string& name : sight::screens()) seen_.insert(name);
    const std::string before = std::exchange(path_, sight::path());
    if (path_ != before) std::fprintf(stderr, "%4i  %s\n", moves_, path_.c_str());
  }

  void move() {
    if (sight::asksToExit()) return back();
    const int which = roll(100);
    if (which < 50) return t_.tap(button());
    if (which < 62) return t_.tap(anywhere());
    if (which < 74) return drag();
    if (which < 80) return twoFingers();
    const bool mayType = delegate()->pageState != pages::Splash;  // there the game would take a word for an address, and connect to it
    if (which < 88 && mayType) return t_.type(words[roll(std::size(words))]);
    if (which < 96) return back();
    if (which < 98 || !monkey_.server) return leaveForAWhile();
    meddler_.dropLines();
  }

  Vec2 anywhere() { return engine::frame() * Vec2{float(roll(1000)) / 1000, float(roll(1000)) / 1000}; }

  // Picks two buttons, mostly of the popup in front, and takes the one that was pressed less often: so the monkey gets around.
  Vec2 button() {
    std::vector<sight::Button> buttons;
    if (roll(10)) buttons = sight::buttons(sight::frontPopup());
    if (buttons.empty()) buttons = sight::buttons(engine::page());
    if (buttons.empty()) return anywhere();
    auto& presses = presses_[sight::screens().back()];
    const size_t one = size_t(roll(buttons.size())), other = size_t(roll(buttons.size()));
    const size_t chosen = presses[other] < presses[one] ? other : one;
    ++presses[chosen];
    return buttons[chosen].at;
  }

  void back() {
    t_.key(engine::keycode::back, true);
    t_.key(engine::keycode::back, false);
    t_.step();
  }

  void drag() {
    const Vec2 from = roll(2) ? button() : anywhere(), to = anywhere();
    t_.press(from);
    for (float part : {0.f, .1f, .3f, .6f, 1.f}) {
      t_.drag(from + (to - from) * part);
      t_.step();
    }
    roll(6) ? t_.release() : t_.cancelTouches();
  }

  void twoFingers() {
    t_.press(button(), 0);
    t_.press(button(), 1);
    t_.step(2);
    t_.release(0);
    t_.release(1);
    t_.step();
  }

  void leaveForAWhile() {
    t_.background();
    t_.sleep(roll(3) ? 2 : 900);
    t_.foreground();
  }

  engine::TestApp& t_;
  const Monkey monkey_;
  Meddler meddler_;
  Dice roll;
  int moves_ = 0;
  std::string path_;
  std::set<std::string> seen_;
  std::map<std::string, std::map<size_t, int>> presses_;  // by screen and button
};

}  // namespace

uint32_t monkeySeed(uint32_t other) { return uint32_t(setting("MONKEY_SEED", int(other))); }

std::set<std::string> letMonkeyLoose(engine::TestApp& t, Monkey monkey) {
  monkey.seed = monkeySeed(monkey.seed);
  monkey.moves = setting("MONKEY_MOVES", monkey.moves);
  const std::string how = "MONKEY_SEED=" + std::to_string(monkey.seed) + " MONKEY_MOVES=" + std::to_string(monkey.moves);
  std::fprintf(stderr, "%s\n", how.c_str());  // printed now, because after a sanitizer's report it would be too late
  SCOPED_TRACE(how);
  platform::activity().answer("openURL", [](const platform::Call&) { return platform::Value(1); });  // no browser on this machine
  return Rampage(t, std::move(monkey)).run();
}
