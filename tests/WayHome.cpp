#include "WayHome.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "Sight.h"
#include "core/Delegate.h"
#include "core/Words.h"
#include "engine/Keys.h"

namespace {

constexpr float stepTime = 1 / 20.f;
constexpr int stepsPerPause = 10;
constexpr float longestOverlay = 45;  // seconds: a request's silence, a resume, and some more
constexpr int mostMoves = 600;        // time enough for several matches
constexpr int mostRepeats = 3;        // tries of a move that closes a screen; no more, because it may be the "No" to the only way out

bool atHome() {
  if (delegate()->pageSwitching) return false;
  const int page = delegate()->pageState;
  if (page == pages::Splash || page == pages::Register) return true;  // their dialogs belong to them, so they may be open
  return page == pages::Modes && !sight::frontPopup();
}

class Search {
 public:
  explicit Search(engine::TestApp& t) : t_(t) {}

  void run() {
    for (int i = 0; i < mostMoves; ++i) {
      if (!overlayGoes()) return giveUp("The loading overlay stays on ");
      if (atHome()) return;
      tryNextMove();
    }
    giveUp("No way leads home from ");
  }

 private:
  struct Turn {
    size_t move = 0;
    int repeats = 0;
  };

  static void giveUp(const char* why) {
    ADD_FAILURE() << why << sight::path() << ", which reads " << testing::PrintToString(sight::texts(sight::frontPopup()));
  }

  void pause() { t_.step(stepsPerPause, stepTime); }

  bool overlayGoes() {
    for (float waited = 0; t_.find("loading"); waited += stepsPerPause * stepTime) {
      if (waited > longestOverlay) return false;
      pause();
    }
    return true;
  }

  void tryNextMove() {
    const std::string path = sight::path();
    const size_t depth = sight::screens().size();
    const std::vector<Fn> moves = movesHere();
    Turn& turn = turns_[{path, moves.size()}];
    moves[turn.move % moves.size()]();
    pause();
    const bool closed = sight::screens().size() < depth || sight::screens().front() != path.substr(0, path.find(' '));
    if (!closed || ++turn.repeats == mostRepeats) turn = {.move = turn.move + 1};
    if (sight::path() != path) std::fprintf(stderr, "home  %s\n", sight::path().c_str());
  }

  std::vector<Fn> movesHere() {
    std::vector<Fn> moves{[this] { back(); }};
    if (sight::asksToExit()) return moves;
    addTaps(moves, sight::buttons(sight::frontPopup()));
    moves.push_back([this] { t_.tap(engine::frame() / 2); });
    moves.push_back([this] { swipe({.5_w + .3_h, .75_h}, {.5_w + .3_h, .25_h}); });  // a paid spin of the wheel waits for a fling
    moves.push_back([this] { swipe({.7_w, .5_h}, {.3_w, .5_h}); });
    addTaps(moves, sight::buttons(engine::page()));  // the page's buttons as well, because a match's menu lies above its popups
    return moves;
  }

  void addTaps(std::vector<Fn>& moves, std::vector<sight::Button> buttons) {
    std::stable_partition(buttons.begin(), buttons.end(),
                          [](const sight::Button& button) { return button.name == "close" || button.name == "exit"; });
    for (const sight::Button& button : buttons) moves.push_back([this, at = button.at] { t_.tap(at); });
  }

  void back() {
    t_.key(engine::keycode::back, true);
    t_.key(engine::keycode::back, false);
  }

  void swipe(Vec2 from, Vec2 to) {
    t_.press(from);
    for (float part : {0.f, .1f, .3f, .6f, 1.f}) {
      t_.drag(from + (to - from) * part);
      t_.step();
    }
    t_.release();
  }

  engine::TestApp& t_;
  // The next move on each screen. The number of possible moves belongs to the key, because a wheel has fewer while it spins.
  std::map<std::pair<std::string, size_t>, Turn> turns_;
};

}  // namespace

void findWayHome(engine::TestApp& t) { Search(t).run(); }
