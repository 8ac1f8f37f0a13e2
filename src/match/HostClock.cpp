#include "HostClock.h"

#include <algorithm>
#include <cmath>

namespace match {
namespace {
constexpr int64_t twoSeconds = 2'000'000;
}

void HostClock::hear(const SnapshotHeader& snapshot, int64_t clock, bool spectator) {
  const bool paused = snapshot.hostFlags & SnapshotHeader::paused;
  if (!paused) sample(snapshot.hostTime - clock, clock);
  measureRoundTrip(snapshot, clock);
  if (paused) return;
  if (spectator) {
    offset_ = best_ - spread_ - 50'000;
  } else {
    steer(snapshot.minLead, clock);
  }
}

void HostClock::restart() {
  samples_.clear();
  set_ = false;
}

uint16_t HostClock::delayMs() const {
  return roundTripKnown_ ? uint16_t(std::clamp<int64_t>((roundTrip_ + spread_ / 2) / 1000, 1, 0xFFFF)) : 0;
}

void HostClock::sample(int64_t offset, int64_t clock) {
  samples_.push_back({clock, offset});
  while (samples_.size() > 1 && samples_.front().clock < clock - twoSeconds) samples_.pop_front();
  const auto [least, most] = std::minmax_element(samples_.begin(), samples_.end(), [](auto& a, auto& b) { return a.offset < b.offset; });
  best_ = most->offset;
  spread_ = std::min<int64_t>(best_ - least->offset, 200'000);
}

void HostClock::measureRoundTrip(const SnapshotHeader& snapshot, int64_t clock) {
  if (!snapshot.echoClock) return;
  const int64_t trip = int64_t(uint32_t(clock) - snapshot.echoClock) - snapshot.holdUs;
  if (trip < 1 || trip >= twoSeconds) return;
  roundTrip_ = roundTripKnown_ ? (trip + 9 * roundTrip_) / 10 : trip;
  roundTripKnown_ = true;
}

void HostClock::steer(int32_t minLead, int64_t clock) {
  const int64_t margin = spread_ / 4 + 6000, settled = clock + roundTrip_ + 1'100'000;  // when the host has seen the change
  const double passed = std::clamp(double(clock - lastSteered_) * 1e-6, 0.0, 0.1);
  lastSteered_ = clock;
  if (!set_) {
    offset_ = best_ + roundTrip_ + margin;
    holdOffUntil_ = settled;
    set_ = true;
    return;
  }
  if (minLead == SnapshotHeader::noLead || clock < holdOffUntil_) return;
  const int64_t missing = margin - minLead;
  if (std::abs(missing) > 250'000) {
    offset_ += missing;
    holdOffUntil_ = settled;
  } else {
    offset_ += std::llround(std::clamp(double(missing) * 0.5, -20'000.0, 40'000.0) * passed);
  }
}

}  // namespace match
