#include <gtest/gtest.h>

#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "Heard.h"
#include "engine/Testing.h"
#include "engine/loop/RawInput.h"

extern "C" size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

using namespace engine;

namespace {

// Hands replies back late and from other threads, as connections do.
class Postmen {
 public:
  Postmen() {
    for (auto& t : threads_) t = std::thread([this] { work(); });
  }
  ~Postmen() {
    over_ = true;
    for (auto& t : threads_) t.join();
  }
  void take(std::function<void()> reply) {
    ++underWay;
    std::lock_guard hold(lock_);
    replies_.push_back([this, reply = std::move(reply)] {
      --underWay;
      reply();
    });
  }
  int underWay = 0;

 private:
  void work() {
    while (!over_) {
      std::function<void()> reply;
      {
        std::lock_guard hold(lock_);
        if (replies_.size() > 8) {
          reply = std::move(replies_.front());
          replies_.pop_front();
        }
      }
      if (reply) {
        post(std::move(reply));
      } else {
        std::this_thread::yield();
      }
    }
  }
  std::mutex lock_;
  std::deque<std::function<void()>> replies_;
  std::atomic<bool> over_ = false;
  std::thread threads_[3];
};

// Takes the presses on its surface.
struct Surface : Node {
  Surface(std::string name, Rect r, bool swallow = false, bool first = false) {
    ++living;
    this->name(name);
    pos({r.x, r.y});
    size({r.w, r.h});
    onTouch({.began =
                 [this](const Touch& t) {
                   const bool inside = Rect{0, 0, size().x, size().y}.contains(t.in(*this));
                   if (inside) say("+");
                   return inside;
                 },
             .moved = [this](const Touch& t) { moved(t); },
             .ended =
                 [this](const Touch&) {
                   say("-");
                   tapped();
                 },
             .cancelled = [this](const Touch&) { say("x"); },
             .swallow = swallow,
             .first = first});
  }
  ~Surface() override { --living; }
  void say(const char* what) { heard += name() + what + " "; }
  virtual void moved(const Touch&) {}
  virtual void tapped() {}
  inline static int living = 0;
};

struct List : Surface {
  List() : Surface("list", {0, 0, 400, 720}), content(add<Node>()) {
    for (int i = 0; i < 30; ++i) content->add<Surface>("row" + std::to_string(i), Rect{0, 100.f * float(i), 400, 100});
  }
  void moved(const Touch& t) override {
    content->dropTouches();
    content->pos(content->pos() + Vec2{0, t.at.y - t.before.y});
  }
  Node* content;
};

// Its button opens the next dialog in front of it, and then closes it.
struct Dialog : Node {
  Dialog(int level, int more) {
    struct Next : Surface {
      Next(int level, int more) : Surface("next", {600, 300, 100, 100}, true), level(level), more(more) {}
      void tapped() override {
        Node* dialog = parent();
        if (more > 0) page()->add<Dialog>(level - 2, more - 1);
        dialog->remove();
        say(".");  // still there to the end of the frame
      }
      int level, more;
    };
    touchLevel(level);
    add<Surface>("shield", Rect{0, 0, 1280, 720}, true, true);
    add<Next>(level - 2, more)->touchLevel(level - 2);
  }
};

struct Lobby : Node {
  explicit Lobby(Postmen& post) : post_(post) { ++living; }
  ~Lobby() override { --living; }
  void onEnter() override {
    touchLevel(0);
    add<Surface>("layer", Rect{0, 0, 1280, 720});
    list = add<List>();
    updates(true);
  }
  void update(float) override {
    post_.take(guard(alive, [this] { page() == this ? ++inTime : ++afterItsPage; }));
  }
  Postmen& post_;
  List* list = nullptr;
  inline static int living = 0, inTime = 0, afterItsPage = 0;
};

struct LobbyApp : App {
  bool onStart() override {
    showPage(make<Lobby>(post));
    return true;
  }
  Postmen post;
};

void dragAListAndLeave(TestApp& t, Postmen& post) {
  touchBegan(0, {50, 150});
  touchBegan(1, {900, 150});
  t.step();
  EXPECT_EQ(flush(), "layer+ list+ row1+ layer+ ");
  touchMoved(0, {50, 350});
  t.step();
  EXPECT_EQ(flush(), "row1x ");
  EXPECT_EQ(static_cast<Lobby*>(page())->list->content->pos(), (Vec2{0, 200}));
  touchEnded(1);
  t.step();
  EXPECT_EQ(flush(), "layer- ");

  showPage(make<Lobby>(post), 0.05f);
  EXPECT_EQ(flush(), "layerx listx ");
  touchMoved(0, {50, 400});
  touchBegan(1, {50, 50});
  t.step(6);
  touchEnded(0);
  touchEnded(1);
  t.step();
  EXPECT_EQ(flush(), "");
}

void tapThroughDialogs(TestApp& t) {
  page()->add<Dialog>(-14, 2);
  for (int i = 0; i < 3; ++i) {
    t.step(4, .1f);  // at once it would be a double click
    touchBegan(0, {50, 50});
    touchBegan(1, {650, 350});
    t.step();
    EXPECT_EQ(flush(), "shield+ next+ ");
    touchEnded(1);
    t.step();
    EXPECT_EQ(flush(), i < 2 ? "next- shieldx next. " : "next- next. ");
    touchEnded(0);
    t.step();
    EXPECT_EQ(flush(), "");
  }
}

size_t allocated() { return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0; }

TEST(PageChangesThreads, LeaveNothingBehindAndReachTheRightOnes) {
  LobbyApp app;
  {
    TestApp t(app);
    const int surfaces = Surface::living;
    size_t bytes = 0;
    for (int i = 0; i < 300 && !HasFailure(); ++i) {
      dragAListAndLeave(t, app.post);
      tapThroughDialogs(t);
      EXPECT_TRUE(t.waitFor([&] { return app.post.underWay < 20; }));
      EXPECT_EQ(Lobby::living, 1);
      EXPECT_EQ(Surface::living, surfaces);
      if (i == 50) bytes = allocated();
    }
    EXPECT_LT(allocated(), bytes + 50'000);
  }
  EXPECT_GT(Lobby::inTime, 0);
  EXPECT_EQ(Lobby::afterItsPage, 0);
  EXPECT_EQ(Lobby::living, 0);
  EXPECT_EQ(Surface::living, 0);
}

}  // namespace
