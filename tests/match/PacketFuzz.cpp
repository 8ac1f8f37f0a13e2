#include "match/Bytes.h"
#include "match/MatchClient.h"
#include "match/MatchHost.h"

// Client and host have to survive any packets. A fuzzer looks for some that break them:
// clang++ -std=c++20 -O1 -g -fsanitize=fuzzer,address,undefined -Isrc tests/match/PacketFuzz.cpp src/match/*.cpp
namespace match {
namespace {

// A client and a host, each in the midst of a match.
struct Prepared {
  Prepared(bool precise, bool spectator) : host(rules(precise), {}, {}) {
    if (spectator) {
      client.startSpectator(rules(precise), {}, clock);
    } else {
      client.start(rules(precise), {}, 0, clock);
    }
    auto tell = [&](int player, int, std::string_view bytes) {
      if (player == 0) client.receive(bytes, clock);
    };
    MatchHost other(rules(precise), {}, {tell, {}, {}, {}});
    other.start(clock);
    host.start(clock);
    for (const int64_t end = clock + 7'500'000; clock < end; clock += 50'000) {
      other.update(clock);
      host.update(clock);
      client.update(clock);
    }
  }
  static Rules rules(bool precise) {
    Rules rules;
    rules.precise = precise;
    return rules;
  }
  int64_t clock = 1'000'000;
  MatchHost host;
  MatchClient client;
};

void handOver(Prepared& match, int kind, std::string_view packet) {
  MatchClient& client = match.client;
  switch (kind & 3) {
    case 0:
      client.receiveRelay(packet);
      break;
    case 1:
      client.receive(packet, match.clock);
      break;
    default:
      match.host.receive(kind & 1, packet, match.clock);
  }
  client.buttons(uint8_t(kind >> 2), uint8_t(kind >> 2), match.clock);
  match.clock += 16'667 * (1 + kind / 32);
  match.host.update(match.clock);
  client.update(match.clock);
  std::vector<Event> events;
  client.takeEvents(events);
  std::string written;
  client.writePacket(written, match.clock);
}

}  // namespace
}  // namespace match

// The input: a byte that chooses the match, then packets, each after its kind (one byte) and length (two).
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  static const match::Prepared prepared[] = {{false, false}, {true, false}, {false, true}, {true, true}};
  ByteReader in({reinterpret_cast<const char*>(bytes), size});
  match::Prepared match = prepared[in.u8() & 3];
  while (in.left() > 0) {
    const int kind = in.u8();
    const size_t length = in.u16();
    match::handOver(match, kind, in.bytes(std::min(length, in.left())));
  }
  return 0;
}
