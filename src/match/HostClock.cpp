#include "HostClock.h"

#include <algorithm>
#include <cmath>

namespace match {
namespace {

constexpr int64_t samplesKept = 2'000'000;
constexpr int64_t widestSpread = 200'000;
constexpr int64_t longestRoundTrip = 2'000'000;
constexpr int64_t spectatorBehind = 50'000;  // on top of the slowest snapshot's delay

constexpr int64_t leastLead = 6000;
constexpr int64_t leadRenewedAfter = 1'100'000;  // the host tells the worst lead of its last second
constexpr int64_t jumpBeyond = 250'000;          // a smaller error is steered away

// Steering, per second.
constexpr double steeredShare = 0.5;
constexpr double fastestBack = -20'000;
constexpr double fastestAhead = 40'000;

}  // namespace

void HostClock::hear(const SnapshotHeader& snapshot, int64_t clock, bool spectator) {
  const bool paused = snapshot.hostFlags & SnapshotHeader::paused;
  if (!paused) sample(snapshot.hostTime - clock, clock);
  measureRoundTrip(snapshot, clock);
  if (paused) return;
  if (spectator) {
    offset_ = best_ - spread_ - spectatorBehind;
  } else {
    steer(snapshot.minLead, clock);
  }
}

void HostClock::restart() {
  samples_.clear();
  set_ = false;
}

uint16_t HostClock::delayMs() const {
  if (!roundTripKnown_) return 0;
  const int64_t delayUs = roundTrip_ + spread_ / 2;
  return uint16_t(std::clamp<int64_t>(delayUs / 1000, 1, UINT16_MAX));
}

void HostClock::sample(int64_t offset, int64_t clock) {
  samples_.push_back({clock, offset});
  while (samples_.size() > 1 && samples_.front().clock < clock - samplesKept) samples_.pop_front();
  const auto [least, most] = std::minmax_element(samples_.begin(), samples_.end(), [](auto& a, auto& b) { return a.offset < b.offset; });
  best_ = most->offset;
  spread_ = std::min<int64_t>(best_ - least->offset, widestSpread);
}

void HostClock::measureRoundTrip(const SnapshotHeader& snapshot, int64_t clock) {
  if (!snapshot.echoClock) return;
  const int64_t trip = int64_t(uint32_t(clock) - snapshot.echoClock) - snapshot.holdUs;
  if (trip < 1 || trip >= longestRoundTrip) return;
  roundTrip_ = roundTripKnown_ ? (trip + 9 * roundTrip_) / 10 : trip;
  roundTripKnown_ = true;
}

void HostClock::steer(int32_t minLead, int64_t clock) {
  const int64_t margin = spread_ / 4 + leastLead;
  const int64_t settled = clock + roundTrip_ + leadRenewedAfter;  // when the host has seen the change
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
  if (std::abs(missing) > jumpBeyond) {
    offset_ += missing;
    holdOffUntil_ = settled;
  } else {
    const double perSecond = std::clamp(double(missing) * steeredShare, fastestBack, fastestAhead);
    offset_ += std::llround(perSecond * passed);
  }
}

}  // namespace match
