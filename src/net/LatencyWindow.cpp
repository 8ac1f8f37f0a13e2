#include "LatencyWindow.h"

#include <algorithm>

void LatencyWindow::reset() {
  std::lock_guard lock(lock_);
  probes_ = {};
  number_ = count_ = 0;
  sum_ = checkpoint_ = 0;
}

void LatencyWindow::add(float ms, int times) {
  std::lock_guard lock(lock_);
  for (times = std::min(times, window); times > 0; --times) addLocked(ms);
}

void LatencyWindow::addLocked(float ms) {
  sum_ += ms;
  if (++count_ == window) checkpoint_ = sum_;
  if (count_ < 2 * window) return;
  count_ = window;
  sum_ -= checkpoint_;
  checkpoint_ = sum_;
}

bool LatencyWindow::enough(int needed) const {
  std::lock_guard lock(lock_);
  return count_ >= std::max(needed, 1);
}

float LatencyWindow::average(int needed) const {
  std::lock_guard lock(lock_);
  return count_ >= std::max(needed, 1) ? float(sum_ / count_) : 10000;
}

void LatencyWindow::pause() {
  std::lock_guard lock(lock_);
  outstanding_ = 0;
  warmup_ = warmup;
}

char LatencyWindow::probe(double now, float lostMs) {
  std::lock_guard lock(lock_);
  if (!warmup_) {
    if (outstanding_ > 1)
      addLocked(lostMs);
    else
      ++outstanding_;
  }
  number_ = (number_ + 1) % 64;
  probes_ = {probes_[1], Probe{number_, now}};
  return char(number_);
}

void LatencyWindow::echo(char number, double now) {
  std::lock_guard lock(lock_);
  for (const Probe& probe : probes_) {
    if (probe.number != number) continue;
    outstanding_ = std::max(outstanding_ - 1, 0);
    auto ms = float((now - probe.sentAt) * 1000);
    if (ms >= slow) continue;
    warmup_ = std::max(warmup_ - 1, 0);
    addLocked(ms);
  }
}
