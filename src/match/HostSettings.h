#pragma once

#include <algorithm>
#include <cstdint>

namespace match {

// How often host and clients of an online match write to each other.
struct HostSettings {
  int32_t tickrate = 30;        // the host's steps and snapshots, per second
  int32_t cmdrate = 30;         // a client's input packets at most, per second
  int32_t maxInputDelayMs = 0;  // the host's input delay at most
  int32_t opponentbehind = 17;  // ms by which a client shows the opponent late
  bool operator==(const HostSettings&) const = default;
};

inline HostSettings withinLimits(HostSettings settings) {
  settings.tickrate = std::clamp(settings.tickrate, 10, 250);
  settings.cmdrate = std::max(std::min(settings.cmdrate, settings.tickrate), 10);
  return settings;
}

}  // namespace match
