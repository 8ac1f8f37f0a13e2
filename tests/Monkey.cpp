#include "Monkey.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <random>
#include <thread>

#include "core/Delegate.h"
#include "core/Words.h"
#include "engine/Clock.h"
#include "standin/FakeServer.h"
#include "ui/ButtonImage.h"
#include "ui/PopupManager.h"

namespace {

constexpr int backKey = 6;
constexpr float frameTime = 1 / 20.f;
constexpr float longestOverlay = 45;  // seconds: a request's silence, a resume, and some more
constexpr int mostMovesHome = 300;

const char* const words[] = {
    "a", "ada", "bob", "12345", " ", "-1", "%s%n", "\"}\\", "ğüşİöç", "مرحبا", "🙂", "a@b.cd", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};
const char* const wildValues[] = {"0",    "-1",   "99999",  "2147483647", "-2147483648", "1e300", "null",
                                  "true", "\"\"", "\"-7\"", "\"%s\"",     "[]",          "{}",    "[[],7]"};

int setting(const char* name, int other) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : other;
}

void collectButtons(Node* node, std::vector<Vec2>& places) {
  if (!node || !node->visible()) return;
  if (dynamic_cast<ButtonImage*>(node) && node->parent()) {
    const Vec2 at = node->parent()->toScreen((node->size() == Vec2{} ? node->familyBox() : node->box()).center());
    if (engine::Rect{0, 0, engine::frame().x, engine::frame().y}.contains(at)) places.push_back(at);
  }
  for (Node* child : node->children()) collectButtons(child, places);
}

class Rampage {
 public:
  Rampage(engine::TestApp& t, Monkey monkey) : t_(t), monkey_(std::move(monkey)), chance_(monkey_.seed) {}

  void run() {
    engine::fire(monkey_.open);
    if (monkey_.server) monkey_.server->meddler = [this](int, const auto& honest) { return meddle(honest); };
    for (int i = 0; i < monkey_.moves && !testing::Test::HasFailure(); ++i) {
      if (monkey_.open && atRest() && delegate()->pageState == pages::Modes) monkey_.open();
      move();
      pass(roll(8) ? .05f * float(roll(8)) : 2);
    }
    if (monkey_.server) monkey_.server->meddler = {};
    goHome();
    if (garbled_) t_.missing();  // wild numbers name pictures that nobody has
  }

 private:
  int roll(size_t n) { return int(chance_() % n); }
  Vec2 anywhere() { return engine::frame() * Vec2{float(roll(1000)) / 1000, float(roll(1000)) / 1000}; }

  void pass(float seconds) {
    for (float left = seconds; left >= 0; left -= frameTime) {
      if (monkey_.server) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      t_.step(1, frameTime);
    }
  }

  // ---- The player

  // Its "Yes" would end the test's process, with success.
  bool asksToExit() { return t_.findText(tr("Do you want to exit the game?")); }

  void move() {
    if (asksToExit()) return back();
    const int which = roll(100);
    if (which < 50) return t_.tap(button());
    if (which < 62) return t_.tap(anywhere());
    if (which < 74) return drag();
    if (which < 80) return twoFingers();
    const bool mayType = delegate()->pageState != pages::Splash;  // there a word would be an address, and be dialled
    if (which < 88 && mayType) return t_.type(words[roll(std::size(words))]);
    if (which < 96) return back();
    if (which < 98 || !monkey_.server) return leaveForAWhile();
    dropLines();
  }

  // Mostly one of the front-most popup.
  Vec2 button() {
    std::vector<Vec2> places;
    const auto& popups = PopupManager::getInstance()->openStack();
    if (!popups.empty() && roll(10)) collectButtons(popups.back(), places);
    if (places.empty()) collectButtons(engine::page(), places);
    return places.empty() ? anywhere() : places[size_t(roll(places.size()))];
  }

  void back() {
    t_.key(backKey, true);
    t_.key(backKey, false);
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

  // ---- The server

  void dropLines() {
    if (roll(5) == 0) monkey_.server->forgetSessions();
    monkey_.server->drop();
  }

  standin::Answer meddle(const std::function<standin::Answer()>& honest) {
    if (roll(100) >= monkey_.faultPercent) return honest();
    const int which = roll(10);
    if (which < 3) return standin::refusal(roll(2) ? "Not now" : "Server is busy");
    standin::Answer answer = honest();
    if (which < 6) {
      answer.delay = float(1 + roll(40)) / 10;
    } else if (which < 8) {
      garbled_ = true;
      answer.payload = answer.kind == standin::Answer::Text ? garble(Json::parse(answer.payload), 0) : answer.payload.substr(0, 1);
    } else if (which == 8) {
      monkey_.server->drop();
    } else {
      answer.kind = standin::Answer::Nothing;
    }
    return answer;
  }

  // Still JSON, but some members are gone or of another kind.
  std::string garble(const Json& value, int depth) {
    if (depth > 0 && roll(8) == 0) return wildValues[roll(std::size(wildValues))];
    if (value.isObject()) {
      Body object = standin::emptyObject();
      for (const std::string& key : value.keys())
        if (value.has(key) && roll(16)) object.add(key, Body::literal(garble(value.object(key), depth + 1)));
      return object.text();
    }
    std::vector<Body> items;
    for (const Json& item : value.array("")) items.push_back(Body::literal(garble(item, depth + 1)));
    return items.empty() ? value.dump() : Body::Value(items).json;
  }

  // ---- Afterwards

  bool atRest() { return !delegate()->pageSwitching && PopupManager::getInstance()->openStack().empty(); }

  bool home() {
    const int page = delegate()->pageState;
    if (page == pages::Splash || page == pages::Register) return !delegate()->pageSwitching;  // their dialogs belong to them
    return page == pages::Modes && atRest();
  }

  bool overlayGoes() {
    for (float waited = 0; t_.find("loading"); waited += .5f) {
      if (waited > longestOverlay) return false;
      pass(.5f);
    }
    return true;
  }

  // The back key first; where it leads nowhere, or only to a question, the buttons. A wheel that is paid for wants to be thrown.
  void seekWayOut(int tries) {
    if (tries < 8 || roll(2) || asksToExit()) return back();
    if (tries > 40 && roll(3) == 0) return drag();
    t_.tap(roll(8) ? button() : anywhere());
  }

  void goHome() {
    for (int i = 0; i < mostMovesHome; ++i) {
      if (!overlayGoes()) {
        ADD_FAILURE() << "The loading overlay stays.";
        return;
      }
      if (home()) return;
      seekWayOut(i);
      pass(.5f);
    }
    ADD_FAILURE() << "No way leads home from the page " << delegate()->currentPageName << ".";
  }

  engine::TestApp& t_;
  const Monkey monkey_;
  std::mt19937 chance_;
  bool garbled_ = false;
};

}  // namespace

void letMonkeyLoose(engine::TestApp& t, Monkey monkey) {
  monkey.seed = uint32_t(setting("MONKEY_SEED", int(monkey.seed)));
  monkey.moves = setting("MONKEY_MOVES", monkey.moves);
  const std::string how = "MONKEY_SEED=" + std::to_string(monkey.seed) + " MONKEY_MOVES=" + std::to_string(monkey.moves);
  std::fprintf(stderr, "%s\n", how.c_str());  // a sanitizer leaves no time for it later
  SCOPED_TRACE(how);
  Rampage(t, std::move(monkey)).run();
}
