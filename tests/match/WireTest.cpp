#include "match/Wire.h"

#include <gtest/gtest.h>

#include <cstring>

namespace match {
namespace {

std::string written(const Snapshot& snapshot) {
  std::string bytes;
  writeSnapshot(snapshot, bytes);
  return bytes;
}

template <class T>
T at(std::string_view bytes, size_t offset) {
  T value;
  std::memcpy(&value, bytes.data() + offset, sizeof value);
  return value;
}

// Gives every field a value of its own. A new field keeps this from compiling until it is added here. Add it to Wire.cpp, too.
Snapshot busy() {
  double next = 1;
  auto different = [&](auto&... fields) { ((fields = std::remove_reference_t<decltype(fields)>(next++)), ...); };
  Snapshot s;
  different(s.stateTime, s.hostTime, s.echoClock, s.holdUs, s.lastSeq, s.minLead, s.inputDelayMs, s.hostFlags, s.ticks[0], s.ticks[1]);
  auto& [time, phase, phaseTime, clock, golden, players, ballX, ballY, ballVx, ballVy, ballGrounded, crossbarContactAt, ballFreezeTime,
         stuckTime, fireball, bombArmed, bombOwner, bombFuse, bombFuseTotal, nextBombTime, lastGoalSide, wasteZone, kickoffs, rng] =
      s.state;
  different(time, phase, phaseTime, clock, ballX, ballY, ballVx, ballVy, crossbarContactAt, ballFreezeTime, stuckTime);
  different(bombOwner, bombFuse, bombFuseTotal, nextBombTime, lastGoalSide, wasteZone, kickoffs, rng);
  golden = bombArmed = true;
  for (PlayerState& player : players) {
    auto& [x, y, vy, buttons, kickHigh, kickLow, jumpQueued, kickCooldown, frozenTime, sizeUpTime, invisibleTime, reverseTime, comaTime,
           goalSizeTime, cloneTime, goalArea, powershot, score, juggles, cloneSizeUp, cloneX, cloneY, cloneVy, wasting, wasteTime, warnTime,
           penaltyDelay, footOffset, swinging, kickCount, headContactAt, cloneContactAt, swingLeft, kickHitLeft, damage, hitCooldown,
           breakKicks] = player;
    different(x, y, vy, buttons, kickCooldown, frozenTime, sizeUpTime, invisibleTime, reverseTime, comaTime, goalSizeTime, cloneTime,
              goalArea, score, juggles, cloneX, cloneY, cloneVy, wasteTime, warnTime, penaltyDelay, footOffset, kickCount, headContactAt,
              cloneContactAt, swingLeft, kickHitLeft, damage, hitCooldown, breakKicks);
    const bool first = &player == players;
    kickHigh = jumpQueued = wasting = swinging = first;
    kickLow = powershot = cloneSizeUp = !first;
  }
  s.playerEvents = {{1, {5'000'000'020, 2, button::jump}}, {0, {5'000'000'010, 1, 0, Item::Clone}}};
  return s;
}

}  // namespace

TEST(Wire, InputsTravelWithTheirNumbers) {
  InputPacket packet{-5, 0x01020304, 90, {}};
  for (uint32_t seq = 101; seq <= 149; ++seq) packet.inputs.push_back({seq * 1000, uint8_t(seq % 4), button::jump, Item::Clone, seq});
  std::string bytes;
  writeInputPacket(packet, bytes);
  EXPECT_EQ(bytes.size(), 316u);
  EXPECT_EQ(at<uint32_t>(bytes, 9), 0x01020304u);
  EXPECT_EQ(at<uint32_t>(bytes, 15), 102u);  // the newest 48
  EXPECT_EQ(at<int64_t>(bytes, 19), 102'000);
  EXPECT_EQ(bytes[27], 48);

  InputPacket read;
  ASSERT_TRUE(readInputPacket(bytes, read));
  packet.inputs.erase(packet.inputs.begin());
  for (InputEvent& input : packet.inputs) input.item = Item::None;
  EXPECT_EQ(read, packet);

  writeInputPacket({}, bytes);
  EXPECT_EQ(bytes, std::string("\x03\0\0\0\0\0\0\0\x80", 9) + std::string(19, '\0'));
}

TEST(Wire, ARelayKeepsTheNewest) {
  std::vector<PlayerEvent> events, read;
  for (int i = 0; i < 300; ++i) events.push_back({uint8_t(i % 2), {10'000 - i, 1, 2, Item::Freeze}});
  std::string bytes;
  writeRelay(events, bytes);
  EXPECT_EQ(bytes.size(), 10u + 255 * 8);
  EXPECT_EQ(at<int64_t>(bytes, 1), 10'000 - 299);
  ASSERT_TRUE(readRelay(bytes, read));
  EXPECT_EQ(read, std::vector(events.begin() + 45, events.end()));
  writeRelay({}, bytes);
  EXPECT_EQ(bytes, std::string("\x03\0\0\0\0\0\0\0\0\0", 10));
}

TEST(Wire, ASnapshotComesBackAsItWas) {
  const Snapshot sent = busy();
  const std::string bytes = written(sent);
  EXPECT_EQ(bytes.size(), 152u + 2 * 206 + 9 + 2 * 8);
  Snapshot read;
  ASSERT_TRUE(readSnapshot(bytes, read));
  EXPECT_EQ(read, sent);
}

TEST(Wire, APlayerAtRestIsSmall) {
  Snapshot sent;
  EXPECT_EQ(written(sent).size(), 237u);
  sent.state.players[1].damage = -0.0;
  EXPECT_EQ(written(sent).size(), 237u);
  sent.state.players[0].swingLeft = 0;  // -1 at rest
  sent.state.players[0].score = 300;
  const std::string bytes = written(sent);
  EXPECT_EQ(bytes.size(), 245u);
  EXPECT_EQ(at<uint32_t>(bytes, 152 + 34), 1u << 19);
  Snapshot read;
  ASSERT_TRUE(readSnapshot(bytes, read));
  EXPECT_EQ(read.state.players[0].swingLeft, 0);
  EXPECT_EQ(read.state.players[0].score, 44);
  EXPECT_EQ(read.state.players[1], PlayerState{});
}

// Checks the bytes themselves, because writer and reader could agree on a wrong place.
TEST(Wire, WhereFieldsStand) {
  const Snapshot s = busy();
  const std::string bytes = written(s);
  const State& t = s.state;
  EXPECT_EQ(at<int32_t>(bytes, 29), s.minLead);
  EXPECT_EQ(bytes[37], s.ticks[1]);
  EXPECT_EQ(at<double>(bytes, 55), t.clock);
  EXPECT_EQ(bytes[63], 5);
  EXPECT_EQ(at<double>(bytes, 96), t.ballFreezeTime);
  EXPECT_EQ(at<double>(bytes, 112), t.crossbarContactAt);
  EXPECT_EQ(bytes[120], char(t.bombOwner));
  EXPECT_EQ(bytes[146], char(t.wasteZone));
  EXPECT_EQ(at<uint32_t>(bytes, 148), t.rng);
  for (int p : {0, 1}) {
    const std::string player = bytes.substr(size_t(152 + 206 * p));
    const PlayerState& state = t.players[p];
    EXPECT_EQ(player[25], p == 0 ? 0b1010101 : 0b0101010);
    EXPECT_EQ(player[28], char(state.breakKicks));
    EXPECT_EQ(at<float>(player, 30), state.goalArea);
    EXPECT_EQ(at<uint32_t>(player, 34), 0x1FFFFFu);
    const double rest[] = {state.kickCooldown, state.frozenTime,   state.sizeUpTime,    state.invisibleTime,  state.reverseTime,
                           state.comaTime,     state.goalSizeTime, state.cloneTime,     state.cloneX,         state.cloneY,
                           state.cloneVy,      state.wasteTime,    state.warnTime,      state.penaltyDelay,   state.damage,
                           state.hitCooldown,  state.footOffset,   state.headContactAt, state.cloneContactAt, state.swingLeft,
                           state.kickHitLeft};
    for (size_t i = 0; i < std::size(rest); ++i) EXPECT_EQ(at<double>(player, 38 + 8 * i), rest[i]) << i;
  }
}

TEST(Wire, WhatIsCutOffIsRefused) {
  const std::string bytes = written(busy());
  Snapshot read;
  for (size_t length = 0; length < bytes.size(); ++length) ASSERT_FALSE(readSnapshot(bytes.substr(0, length), read)) << length;
  EXPECT_EQ(read.playerEvents.size(), 1u);
  EXPECT_TRUE(readSnapshot(bytes + "more", read));
  EXPECT_FALSE(readSnapshot("\x02" + bytes.substr(1), read));

  EXPECT_FALSE(readSnapshot(bytes.substr(0, 150), read));
  EXPECT_EQ(read.state.wasteZone, busy().state.wasteZone);
  EXPECT_EQ(read.state.rng, 0u);
  PlayerState nothing;
  nothing.y = 0;
  EXPECT_EQ(read.state.players[1], nothing);
  EXPECT_TRUE(read.playerEvents.empty());
}

}  // namespace match
