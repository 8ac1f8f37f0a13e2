#include "LatencyProbe.h"

#include <algorithm>
#include <numeric>
#include <utility>

LatencyProbe::Sent LatencyProbe::send(double now) {
  std::lock_guard lock(probeMutex);
  probeSequence = char((probeSequence + 1) % 64);
  probeSentTime = now;
  return {probeSequence, std::exchange(probePending, true)};
}

std::optional<int> LatencyProbe::echo(char number, double now) {
  std::lock_guard lock(probeMutex);
  if (number != probeSequence || !std::exchange(probePending, false)) return {};
  const double roundTrip = (now - probeSentTime) * 1000;
  if (roundTrip >= lost + 1) return {};
  return int(roundTrip);
}

void LatencyProbe::reset() {
  latencySamples = {};
  std::lock_guard lock(probeMutex);
  probeSequence = 0;
  probePending = false;
}

void LatencyProbe::newLatency(int ms) {
  std::shift_left(latencySamples.begin(), latencySamples.end(), 1);
  latencySamples.back() = float(ms);
}

float LatencyProbe::getLatency() const {
  return std::accumulate(latencySamples.begin(), latencySamples.end(), 0.f) / float(latencySamples.size());
}
