#include "Clock.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <ctime>
#include <limits>
#include <optional>
#include <random>
#include <vector>

#include "engine/loop/FrameSteps.h"
#include "engine/loop/TestRig.h"

namespace engine {

namespace {

// Other threads read the clocks as well.
std::atomic<bool> driven = false;
std::atomic<double> drivenSeconds = 1000, drivenEpoch = 0;

double systemClock(clockid_t clock) {
  timespec t{};
  clock_gettime(clock, &t);
  return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

double passed(double now, double date) { return date <= now ? now - date : std::numeric_limits<double>::infinity(); }

}  // namespace

double seconds() { return driven ? drivenSeconds.load() : systemClock(CLOCK_BOOTTIME); }

double epochSeconds() { return driven ? drivenEpoch.load() : systemClock(CLOCK_REALTIME); }

double wholeEpochSeconds() { return std::floor(epochSeconds()); }
double wholeEpochMinutes() { return std::floor(epochSeconds() / 60); }
double wholeEpochHours() { return std::floor(epochSeconds() / 3600); }

double secondsSince(double date) { return passed(wholeEpochSeconds(), date); }
double minutesSince(double date) { return passed(wholeEpochMinutes(), date); }
double hoursSince(double date) { return passed(wholeEpochHours(), date); }

int localHour() {
  const auto now = time_t(epochSeconds());
  tm local{};
  localtime_r(&now, &local);
  return local.tm_hour;
}

void testClock(double epoch) {
  drivenEpoch = epoch;
  driven = true;
}

void passTime(double s) {
  drivenSeconds = drivenSeconds + s;
  drivenEpoch = drivenEpoch + s;
}

struct TimerSpec {
  Alive::Token owner{};
  double due = 0;  // by `frameTime`
  std::optional<double> interval{};
  Deadline deadline{};  // must have passed as well; the default always has
  std::function<void()> fn{};
  bool over = false;

  bool running() const { return !over && owner; }
  void end() {
    over = true;
    fn = {};
  }
};

namespace {

using TimerRef = std::shared_ptr<TimerSpec>;

// Never destroyed, because freeing what timers hold may need the rest of the engine.
auto& timers = *new std::vector<TimerRef>;
double frameTime = 0;  // of all frames together: it stands still in the background
uint32_t frameNumber_ = 0;

void runTimer(TimerSpec& t) {
  auto fn = std::exchange(t.fn, {});  // so that it may stop its own timer
  if (!t.interval)
    t.over = true;
  else if (*t.interval > 0)
    t.due += *t.interval * std::floor((frameTime - t.due + frameRounding) / *t.interval + 1);
  if (fn) fn();
  if (!t.over) t.fn = std::move(fn);
}

}  // namespace

Timer startTimer(TimerSpec spec) {
  Timer timer;
  timer.spec_ = std::make_shared<TimerSpec>(std::move(spec));
  timers.push_back(timer.spec_);
  return timer;
}

Timer after(Alive::Token owner, float s, std::function<void()> fn) {
  return startTimer({.owner = std::move(owner), .due = frameTime + s, .fn = std::move(fn)});
}

Timer after(Alive::Token owner, Deadline deadline, std::function<void()> fn) {
  return startTimer({.owner = std::move(owner), .due = frameTime, .deadline = deadline, .fn = std::move(fn)});
}

Timer every(Alive::Token owner, float s, std::function<void()> fn) {
  return startTimer({.owner = std::move(owner), .due = frameTime + s, .interval = s, .fn = std::move(fn)});
}

void Timer::stop() {
  if (spec_) spec_->end();
}

bool Timer::running() const { return spec_ && spec_->running(); }

void beginFrame(float dt) {
  frameTime += dt;
  ++frameNumber_;
}

uint32_t frameNumber() { return frameNumber_; }

void fireTimers() {
  std::vector<TimerRef> due;
  for (const auto& t : timers)
    if (t->running() && t->due <= frameTime + frameRounding && t->deadline.left() <= 0) due.push_back(t);
  std::ranges::stable_sort(due, {}, &TimerSpec::due);
  for (const auto& t : due)
    if (t->running()) runTimer(*t);

  // Functions are freed last and outside the list, since what they hold may start or stop timers.
  std::vector<TimerRef> ended;
  for (const auto& t : timers)
    if (!t->running()) ended.push_back(t);
  std::erase_if(timers, [](const TimerRef& t) { return !t->running(); });
  for (const auto& t : ended) t->end();
}

void dropTimers() {
  for (const auto& t : std::exchange(timers, {})) t->end();
}

Deadline Deadline::in(double s) { return {seconds() + s}; }

Deadline Deadline::epoch(double time, double longest) {
  const double left = time - epochSeconds();
  return left <= longest ? in(left) : Deadline{};
}

double Deadline::left() const { return std::max(0., at - seconds()); }

double Backoff::next() {
  // Has its own random numbers, because waiting for a server must not change those of the game.
  static std::minstd_rand chance(driven ? 1 : std::random_device{}());
  constexpr double pauses[] = {1, 2, 4, 8, 16, 30};
  const double pause = pauses[tries_];
  tries_ = std::min(tries_ + 1, int(std::size(pauses)) - 1);
  return pause * std::uniform_real_distribution(.8, 1.2)(chance);
}

}  // namespace engine
