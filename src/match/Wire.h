#pragma once

#include <string>
#include <string_view>

#include "State.h"

// The packets of an online match. The readers return false for a broken packet. A whole one may still hold any numbers.
namespace match {

namespace datagram {
inline constexpr int inputs = 5320, snapshot = 5321, relay = 5322;
}

// From a client to the host, with all that the host has not acknowledged.
struct InputPacket {
  static constexpr int64_t unknown = INT64_MIN;
  int64_t estimatedHostTime = unknown;
  uint32_t sendClock = 0;  // comes back as an echo
  uint16_t delayMs = 0;    // of the line, 0 for unknown
  std::vector<InputEvent> inputs;
  bool operator==(const InputPacket&) const = default;
};

struct SnapshotHeader {
  static constexpr int32_t noLead = INT32_MAX;
  static constexpr uint8_t paused = 1;         // in hostFlags, like the next
  static constexpr uint8_t quiet[2] = {2, 4};  // the host has not heard that player of late
  int64_t stateTime = 0, hostTime = 0;
  uint32_t echoClock = 0, holdUs = 0;  // the `sendClock` of the receiver's last packet, and how long ago the host got it
  uint32_t lastSeq = 0;                // the host has his inputs up to here
  int32_t minLead = 0;                 // how early his packets came at worst in the last second
  uint16_t inputDelayMs = 0;
  uint8_t hostFlags = 0;
  uint8_t ticks[2] = {};
  bool operator==(const SnapshotHeader&) const = default;
};

// From the host to one client.
struct Snapshot : SnapshotHeader {
  State state;
  std::vector<PlayerEvent> playerEvents;  // both players' recent inputs
  bool operator==(const Snapshot&) const = default;
};

// They keep the newest that fit: 48 inputs, 255 player events.
void writeInputPacket(const InputPacket& packet, std::string& out);
void writeRelay(const std::vector<PlayerEvent>& events, std::string& out);
void writeSnapshot(const Snapshot& snapshot, std::string& out);

bool readInputPacket(std::string_view bytes, InputPacket& out);
bool readRelay(std::string_view bytes, std::vector<PlayerEvent>& out);
bool readSnapshot(std::string_view bytes, Snapshot& out);

// Whether a match can produce this snapshot. Any other might break a client for good.
bool possible(const Snapshot& snapshot);

}  // namespace match
