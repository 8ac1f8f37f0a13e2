#include "FrameRate.h"

#include <algorithm>
#include <cmath>

#include "Stored.h"
#include "Words.h"
#include "platform/Activity.h"

namespace {

int clampFps(int fps) { return std::clamp(fps, FrameRate::lowest, FrameRate::highest); }
Stored<int> limit() { return Stored<int>("fpsLimit", 120); }
Stored<bool> counterSetting() { return Stored<bool>("fpsCounter"); }

class Counter : public Label {
 public:
  Counter()
      : Label("", TextStyle{.font = "grobold.ttf", .size = FrameRate::counterTextSize(), .color = {120, 255, 120}}.outlined(
                      2, {0, 0, 0, 200})) {
    anchor(engine::corner::topRight);
    updates(true);
  }

 private:
  void update(float dt) override {
    ++frames_;
    time_ += dt;
    if (time_ < .5f) return;
    text(sformat("%d FPS", int(std::lround(float(frames_) / time_))));
    frames_ = 0;
    time_ = 0;
  }
  int frames_ = 0;
  float time_ = 0;
};
engine::Weak<Counter> counter;

}  // namespace

int FrameRate::get() { return clampFps(limit()); }

void FrameRate::set(int fps) {
  limit() = clampFps(fps);
  apply();
}

void FrameRate::apply() {
  engine::setFps(get());
  platform::activity().call("setTargetFrameRate", float(get()));
  applyCounter();
}

bool FrameRate::counterShown() { return counterSetting(); }

void FrameRate::showCounter(bool shown) {
  counterSetting() = shown;
  applyCounter();
}

float FrameRate::counterLeft() { return 1_w - .02_h - (counter ? counter->box().w : 0); }
float FrameRate::counterTop() { return 1_h - .015_h; }
float FrameRate::counterTextSize() { return .045_h; }

void FrameRate::applyCounter() {
  if (counterShown() == bool(counter)) return;
  if (counter)
    counter->remove();
  else
    counter = engine::overlay()->add<Counter>({.at = {1_w - .02_h, counterTop()}});
}
