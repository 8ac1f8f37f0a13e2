#include "Loop.h"

#include <algorithm>
#include <mutex>

#include "ActionRunner.h"
#include "FrameSteps.h"
#include "InputRouter.h"
#include "engine/Pages.h"

namespace engine {
namespace {

// Functions that any thread hands to the next frame.
struct Posts {
  std::mutex lock;
  std::vector<std::function<void()>> waiting;
  std::vector<std::function<void()>> takeAll() {
    std::lock_guard hold(lock);
    return std::exchange(waiting, {});
  }
};
Posts& posts() {
  static auto* all = new Posts;  // threads may post to the very end
  return *all;
}

void runPosts() {
  for (auto& fn : posts().takeAll()) std::exchange(fn, {})();
}

}  // namespace

void post(std::function<void()> fn) {
  std::lock_guard hold(posts().lock);
  posts().waiting.push_back(std::move(fn));
}

Loop& Loop::get() {
  static auto* loop = new Loop;
  return *loop;
}

bool Loop::start(App& app, Vec2 size) {
  app_ = &app;
  size_ = size;
  Pages::get().open(size);
  bool started = app.onStart();
  Pages::get().step(0);
  return started;
}

void Loop::frame(float dt) {
  if (background_) return;
  beginFrame(dt);
  runPosts();
  InputRouter::get().handle(dt);
  fireTimers();
  stepSound();
  ActionRunner::get().step(dt);
  stepUpdates(dt);
  Pages::get().step(dt);
  freeReleased();
}

void Loop::draw(Renderer& r) { Pages::get().draw(r); }

void Loop::background() {
  if (std::exchange(background_, true)) return;
  InputRouter::get().cancelAll();
  InputRouter::get().ignoreQueue();
  if (app_) app_->onBackground();
}

void Loop::foreground() {
  if (!std::exchange(background_, false)) return;
  InputRouter::get().ignoreQueue();
  lookForSoundDevice();
  if (app_) app_->onForeground();
}

void Loop::quit() {
  if (App* app = std::exchange(app_, nullptr)) app->onQuit();  // once, even if that quits as well
}

void Loop::end() {
  Pages::get().close();
  dropTimers();
  do { freeReleased(); } while (!posts().takeAll().empty());
  freeReleased();
  app_ = nullptr;
  size_ = {};
  background_ = false;
}

void Loop::fps(int most) { fps_ = std::clamp(most, 10, 500); }

void Loop::freeReleased() {
  while (Counted::freeReleased()) InputRouter::get().tidy();  // listeners may hold other objects
}

void Loop::update(Node& n, bool on) {
  if (on == (n.updating_ >= 0)) return;
  if (on) {
    n.updating_ = int(updating_.size());
    updating_.push_back(&n);
  } else {
    updating_[n.updating_] = nullptr;
    n.updating_ = -1;
    gaps_ = true;
  }
}

void Loop::stepUpdates(float dt) {
  const size_t count = updating_.size();  // what is switched on now waits for the next frame
  for (size_t i = 0; i < count; ++i)
    if (Node* n = updating_[i]; n && n->awake_) n->update(dt);
  if (!std::exchange(gaps_, false)) return;
  std::erase(updating_, nullptr);
  for (size_t i = 0; i < updating_.size(); ++i) updating_[i]->updating_ = int(i);
}

}  // namespace engine
