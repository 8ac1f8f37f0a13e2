#include <gtest/gtest.h>

#include <random>

#include "match/Bytes.h"
#include "match/Wire.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size);

namespace match {
namespace {

enum Kind { relay, snapshot, leftInputs, rightInputs };

void handOver(int match, std::initializer_list<std::pair<Kind, std::string>> packets) {
  ByteWriter all;
  all.u8(uint8_t(match));
  for (const auto& [kind, bytes] : packets) all.u8(uint8_t(kind)).u16(uint16_t(bytes.size())).bytes(bytes);
  LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(all.text().data()), all.size());
}

template <class Write, class Packet>
std::string written(Write write, const Packet& packet) {
  std::string bytes;
  write(packet, bytes);
  return bytes;
}

}  // namespace

TEST(PacketFuzz, TimesFromTheEdgesOfTheNumbers) {
  for (const int64_t time : {INT64_MIN, INT64_MIN + 1, int64_t(-1), int64_t(1) << 53, INT64_MAX - 16'667, INT64_MAX}) {
    const std::vector<InputEvent> inputs = {{time, 1, 4, {}, 1}, {time + (time < 0), 1, 8, {}, UINT32_MAX}};
    const std::vector<PlayerEvent> events = {{0, inputs[0]}, {1, inputs[1]}, {0, {8'000'000, 2, 8}}};
    for (int match = 0; match < 4; ++match) {
      Snapshot wild;
      wild.minLead = INT32_MIN;
      wild.playerEvents = events;
      wild.state.time = time;
      wild.hostTime = 8'000'000;
      const std::string wildState = written(writeSnapshot, wild);
      wild.state.time = 8'000'000;
      wild.hostTime = time;
      const std::string wildHost = written(writeSnapshot, wild), host = written(writeInputPacket, InputPacket{time, 0, 65535, inputs});
      handOver(match, {{relay, written(writeRelay, events)}, {snapshot, wildState}, {snapshot, wildHost}, {snapshot, wildState}});
      handOver(match, {{leftInputs, host}, {rightInputs, host}, {leftInputs, host}});
    }
  }
}

TEST(PacketFuzz, PacketsWithWrongBytes) {
  Snapshot real;
  real.state = initialState({});
  real.state.phase = Phase::Play;
  real.state.time = 7'500'150;
  real.hostTime = 7'510'000;
  real.playerEvents = {{0, {7'400'000, 1, 8}}, {1, {7'450'000, 2, 4}}};
  const std::string packets[] = {written(writeRelay, real.playerEvents), written(writeSnapshot, real),
                                 written(writeInputPacket, InputPacket{7'600'000, 5, 80, {{7'600'000, 1, 4, {}, 1}}})};
  std::mt19937 random(1);
  for (int i = 0; i < 500; ++i) {
    auto spoilt = [&](std::string bytes) {
      for (int n = int(random() % 4); n >= 0; --n) bytes[1 + random() % (bytes.size() - 1)] = char(random() % 3 ? random() : 0xFF);
      if (random() % 8 == 0) bytes.resize(random() % bytes.size());
      return bytes;
    };
    const std::string snapshots[] = {spoilt(packets[1]), spoilt(packets[1])}, inputs = spoilt(packets[2]);
    handOver(i, {{snapshot, snapshots[0]}, {relay, spoilt(packets[0])}, {snapshot, snapshots[1]}, {leftInputs, inputs}});
  }
}

}  // namespace match
