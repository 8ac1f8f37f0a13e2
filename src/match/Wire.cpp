#include "Wire.h"

#include <algorithm>
#include <cmath>

#include "Bytes.h"

namespace match {
namespace {

// Raise it when a layout below changes, and when the same inputs lead to another match, as after a new power. Host and client with
// different numbers ignore each other, which is better than two matches that drift apart.
constexpr uint8_t format = 3;
constexpr size_t mostInputs = 48;
constexpr size_t mostEvents = 255;

// Fields that are usually at their default. A packet leaves out those that are.
constexpr double PlayerState::*sparse[] = {&PlayerState::kickCooldown,   &PlayerState::frozenTime,   &PlayerState::sizeUpTime,
                                           &PlayerState::invisibleTime,  &PlayerState::reverseTime,  &PlayerState::comaTime,
                                           &PlayerState::goalSizeTime,   &PlayerState::cloneTime,    &PlayerState::cloneX,
                                           &PlayerState::cloneY,         &PlayerState::cloneVy,      &PlayerState::wasteTime,
                                           &PlayerState::warnTime,       &PlayerState::penaltyDelay, &PlayerState::damage,
                                           &PlayerState::hitCooldown,    &PlayerState::footOffset,   &PlayerState::headContactAt,
                                           &PlayerState::cloneContactAt, &PlayerState::swingLeft,    &PlayerState::kickHitLeft};
const PlayerState atRest;

// Each layout is written down once, below; these put the fields into the packet, take them out of it or check them.
struct Writing {
  ByteWriter& out;
  void field(double v) { out.f64(v); }
  void field(float v) { out.f32(v); }
  template <class T>
  void field(T v) {
    if constexpr (sizeof(T) == 1) out.u8(uint8_t(v));
    if constexpr (sizeof(T) == 2) out.u16(uint16_t(v));
    if constexpr (sizeof(T) == 4) out.u32(uint32_t(v));
    if constexpr (sizeof(T) == 8) out.u64(uint64_t(v));
  }
  template <class T>
  void lowByte(T v) {
    out.u8(uint8_t(v));
  }
  template <class... Flags>
  void flags(Flags... flags) {
    int bits = 0;
    int bit = 1;
    for (bool flag : {flags...}) {
      if (flag) bits |= bit;
      bit <<= 1;
    }
    out.u8(uint8_t(bits));
  }
  void sparseFields(const PlayerState& player) {
    uint32_t mask = 0;
    for (size_t i = 0; i < std::size(sparse); ++i) {
      if (player.*sparse[i] != atRest.*sparse[i]) mask |= 1u << i;
    }
    out.u32(mask);
    for (size_t i = 0; i < std::size(sparse); ++i) {
      if (mask & (1u << i)) out.f64(player.*sparse[i]);
    }
  }
};

struct Reading {
  ByteReader& in;
  void field(double& v) { v = in.f64(); }
  void field(float& v) { v = in.f32(); }
  template <class T>
  void field(T& v) {
    if constexpr (sizeof(T) == 1) v = T(in.u8());
    if constexpr (sizeof(T) == 2) v = T(in.u16());
    if constexpr (sizeof(T) == 4) v = T(in.u32());
    if constexpr (sizeof(T) == 8) v = T(in.u64());
  }
  template <class T>
  void lowByte(T& v) {
    v = T(in.u8());
  }
  template <class... Flags>
  void flags(Flags&... flags) {
    int bits = in.u8();
    for (bool* flag : {&flags...}) {
      *flag = bits & 1;
      bits >>= 1;
    }
  }
  void sparseFields(PlayerState& player) {
    const uint32_t mask = in.u32();
    for (size_t i = 0; i < std::size(sparse); ++i) {
      const bool sent = mask & (1u << i);
      player.*sparse[i] = sent ? in.f64() : atRest.*sparse[i];
    }
  }
};

struct Checking {
  bool possible = true;
  void field(double v) { possible = possible && std::fabs(v) < 1e12; }  // NaN fails this, too
  void field(float v) { field(double(v)); }
  template <class T>
  void field(T) {}
  template <class T>
  void lowByte(T) {}
  template <class... Flags>
  void flags(Flags...) {}
  void sparseFields(const PlayerState& player) {
    for (auto member : sparse) field(player.*member);
  }
};

template <class Io, class... Fields>
void fields(Io& io, Fields&... fields) {
  (io.field(fields), ...);
}

template <class Io, class Player>
void playerFields(Io& io, Player& player) {
  fields(io, player.x, player.y, player.vy, player.buttons);
  io.flags(player.kickHigh, player.kickLow, player.jumpQueued, player.powershot, player.wasting, player.cloneSizeUp, player.swinging);
  io.lowByte(player.score);
  io.lowByte(player.juggles);
  io.lowByte(player.breakKicks);
  io.lowByte(player.kickCount);
  io.field(player.goalArea);
  io.sparseFields(player);
}

template <class Io, class AnyState>
void stateFields(Io& io, AnyState& state) {
  fields(io, state.time, state.phase, state.phaseTime, state.clock);
  io.flags(state.golden, state.fireball, state.bombArmed, state.ballGrounded);
  fields(io, state.ballX, state.ballY, state.ballVx, state.ballVy, state.ballFreezeTime, state.stuckTime, state.crossbarContactAt);
  io.lowByte(state.bombOwner);
  fields(io, state.bombFuse, state.bombFuseTotal, state.nextBombTime);
  io.lowByte(state.lastGoalSide);
  io.lowByte(state.wasteZone);
  fields(io, state.kickoffs, state.rng);
  for (auto& player : state.players) playerFields(io, player);
}

template <class Io, class Header>
void headerFields(Io& io, Header& header) {
  fields(io, header.stateTime, header.hostTime, header.echoClock, header.holdUs, header.lastSeq, header.minLead, header.inputDelayMs,
         header.hostFlags, header.ticks[0], header.ticks[1]);
}

// Wraps around, for a packet may hold any times.
uint32_t since(int64_t base, int64_t time) { return uint32_t(uint64_t(time) - uint64_t(base)); }
int64_t after(int64_t base, uint32_t offset) { return int64_t(uint64_t(base) + offset); }

void writeEvents(ByteWriter& out, const std::vector<PlayerEvent>& events) {
  const auto first = events.end() - ptrdiff_t(std::min(events.size(), mostEvents));
  const auto earliest = std::min_element(first, events.end(), [](auto& a, auto& b) { return a.input.time < b.input.time; });
  const int64_t base = earliest == events.end() ? 0 : earliest->input.time;
  out.i64(base).u8(uint8_t(events.end() - first));
  for (auto event = first; event != events.end(); ++event) {
    const InputEvent& input = event->input;
    out.u32(since(base, input.time)).u8(event->player).u8(input.buttons).u8(input.actions).u8(uint8_t(input.item));
  }
}

void readEvents(ByteReader& in, std::vector<PlayerEvent>& events) {
  events.clear();
  const int64_t base = in.i64();
  for (int left = in.u8(); left > 0; --left) {
    PlayerEvent event;
    event.input.time = after(base, in.u32());
    event.player = in.u8() & 1;
    event.input.buttons = in.u8();
    event.input.actions = in.u8();
    event.input.item = Item(in.u8());
    if (!in.ok()) return;
    events.push_back(event);
  }
}

bool begins(ByteReader& in) {
  if (in.u8() != format) in.fail();
  return in.ok();
}

}  // namespace

void writeInputPacket(const InputPacket& packet, std::string& out) {
  ByteWriter bytes;
  const auto& inputs = packet.inputs;
  const auto first = inputs.end() - ptrdiff_t(std::min(inputs.size(), mostInputs));
  const InputEvent base = first == inputs.end() ? InputEvent{} : *first;
  bytes.u8(format).i64(packet.estimatedHostTime).u32(packet.sendClock).u16(packet.delayMs);
  bytes.u32(base.seq).i64(base.time).u8(uint8_t(inputs.end() - first));
  for (auto input = first; input != inputs.end(); ++input) bytes.u32(since(base.time, input->time)).u8(input->buttons).u8(input->actions);
  out = bytes.take();
}

bool readInputPacket(std::string_view bytes, InputPacket& out) {
  ByteReader in(bytes);
  if (!begins(in)) return false;
  out.estimatedHostTime = in.i64();
  out.sendClock = in.u32();
  out.delayMs = in.u16();
  uint32_t seq = in.u32();
  const int64_t base = in.i64();
  out.inputs.clear();
  for (int left = in.u8(); left > 0; --left) {
    const int64_t time = after(base, in.u32());
    const uint8_t buttons = in.u8();
    const uint8_t actions = in.u8();
    if (!in.ok()) break;
    out.inputs.push_back({time, buttons, actions, Item::None, seq++});
  }
  return in.ok();
}

void writeRelay(const std::vector<PlayerEvent>& events, std::string& out) {
  ByteWriter bytes;
  bytes.u8(format);
  writeEvents(bytes, events);
  out = bytes.take();
}

bool readRelay(std::string_view bytes, std::vector<PlayerEvent>& out) {
  ByteReader in(bytes);
  if (!begins(in)) return false;
  readEvents(in, out);
  return in.ok();
}

void writeSnapshot(const Snapshot& snapshot, std::string& out) {
  ByteWriter bytes;
  bytes.u8(format);
  Writing io{bytes};
  headerFields(io, snapshot);
  stateFields(io, snapshot.state);
  writeEvents(bytes, snapshot.playerEvents);
  out = bytes.take();
}

bool readSnapshot(std::string_view bytes, Snapshot& out) {
  ByteReader in(bytes);
  if (!begins(in)) return false;
  Reading io{in};
  headerFields(io, out);
  stateFields(io, out.state);
  readEvents(in, out.playerEvents);
  return in.ok();
}

bool possible(const Snapshot& snapshot) {
  constexpr int64_t longest = 1'000'000'000'000'000;
  Checking io;
  stateFields(io, snapshot.state);
  const int64_t time = snapshot.state.time;
  const int64_t hostTime = snapshot.hostTime;
  return io.possible && 0 <= time && time < longest && -longest < hostTime && hostTime < longest;
}

}  // namespace match
