#pragma once

#include <deque>

#include "Wire.h"

namespace match {

// A client's estimate of its host's clock. A player's match time runs ahead of it, so that his inputs reach the host just before they are
// due; a spectator's runs behind. All clocks are the client's, in microseconds.
class HostClock {
 public:
  void hear(const SnapshotHeader& snapshot, int64_t clock, bool spectator);
  void restart();  // after a pause or a gap

  int64_t matchTime(int64_t clock) const { return clock + offset_; }
  uint16_t delayMs() const;  // of the line, 0 for unknown

 private:
  struct Sample {
    int64_t clock, offset;
  };
  void sample(int64_t offset, int64_t clock);
  void measureRoundTrip(const SnapshotHeader& snapshot, int64_t clock);
  void steer(int32_t minLead, int64_t clock);

  std::deque<Sample> samples_;
  int64_t best_ = 0, spread_ = 0;  // `best_` is the largest offset: that snapshot travelled fastest
  int64_t roundTrip_ = 100'000;
  bool roundTripKnown_ = false;
  int64_t offset_ = 0;
  bool set_ = false;
  int64_t lastSteered_ = 0, holdOffUntil_ = 0;
};

}  // namespace match
