#include <gtest/gtest.h>

#include <bit>
#include <cmath>

#include "match/Advance.h"
#include "match/Math.h"

namespace match {
namespace {

std::vector<InputEvent> restless(uint32_t seed) {
  std::vector<InputEvent> inputs;
  for (int64_t time = 6'900'000; time < 100'000'000; time += 20'000 + mm::nextRandom(seed) % 300'000) {
    const uint32_t choice = mm::nextRandom(seed);
    const Item item = choice % 16 == 0 ? Item(choice / 16 % 12) : Item::None;
    inputs.push_back({time, uint8_t(choice >> 8 & 3), uint8_t(choice >> 16 & 0x1C), item});
  }
  return inputs;
}

struct Digest {
  uint64_t value = 14695981039346656037u;
  void add(uint64_t bits) { value = (value ^ bits) * 1099511628211u; }
  void add(double number) { add(std::bit_cast<uint64_t>(number + 0.0)); }
  void add(const State& state) {
    for (const PlayerState& p : state.players) {
      for (double number : {p.x, p.y, p.vy, p.damage, p.frozenTime, p.wasteTime, p.cloneX, p.cloneY}) add(number);
    }
    for (double number : {state.ballX, state.ballY, state.ballVx, state.ballVy, state.clock, state.bombFuse}) add(number);
    add(uint64_t(state.rng));
  }
};

Rules usual() { return {}; }
Rules odd() {
  Rules rules;
  rules.bomb = rules.goldenGoal = true;
  rules.extraWidth = 20.5f;
  rules.extraHeight = 10.1f;
  rules.ballSize = 1.3f;
  rules.ballSpeed = 1.2f;
  rules.ballBounce = 1.1f;
  rules.ballGravity = 0.8f;
  rules.skills[0] = {1.1f, 1.2f, 1.3f, 1.1f};
  rules.skills[1] = {0.9f, 0.8f, 0.7f, 0.9f};
  return rules;
}

}  // namespace

// A device that computes other bits than these can't play online. The ball must also stay in the field.
TEST(LongMatch, SameBitsOnEveryDevice) {
  struct Case {
    Rules rules;
    bool precise;
    uint64_t digest;
  };
  for (auto [rules, precise, digest] : {Case{usual(), false, 11467840764846904737u},
                                        {usual(), true, 13007436985830808855u},
                                        {odd(), false, 15864816491173772870u},
                                        {odd(), true, 6440244991053690947u}}) {
    rules.precise = precise;
    State state = initialState(rules);
    const std::vector<InputEvent> left = restless(7), right = restless(8);
    std::vector<Event> events;
    Digest all;
    while (state.time < 100'000'000) {
      advance(state, rules, {{&left, &right}}, state.time + stepUs(rules), &events);
      all.add(state);
      ASSERT_TRUE(std::fabs(state.ballX) <= 245 + double(rules.extraWidth) && state.ballY >= ballGrowth(rules) - 60 && state.ballY <= 165)
          << state.time;
    }
    for (const Event& e : events)
      all.add(uint64_t(e.time) << 16 ^ uint64_t(e.kind) << 8 ^ uint64_t(uint8_t(e.player)) ^ uint64_t(e.value) << 12);
    EXPECT_EQ(all.value, digest) << events.size() << " events, " << state.players[0].score << ":" << state.players[1].score;
  }
}

// Such numbers may come from a broken snapshot or server. A step may make anything of them, but it has to end.
TEST(LongMatch, NoNumberHoldsItUp) {
  const std::vector<InputEvent> left = restless(7), right = restless(8);
  uint32_t random = 1;
  auto wild = [&]() -> double {
    const double numbers[] = {0, -1, 1, 1e-300, 1e9, -1e300, INFINITY, -INFINITY, NAN, 50, 100};
    return numbers[mm::nextRandom(random) % std::size(numbers)];
  };
  for (int i = 0; i < 2000; ++i) {
    Rules rules;
    rules.precise = i % 2;
    if (i % 4 < 2) {
      for (float* field : {&rules.ballSize, &rules.ballSpeed, &rules.ballGravity, &rules.extraWidth, &rules.skills[0].kick,
                           &rules.skills[1].jump, &rules.skills[0].scale}) {
        if (mm::nextRandom(random) % 2) *field = numberAs<float>(wild());
      }
    }
    State state = initialState(rules);
    state.phase = Phase(mm::nextRandom(random) % 6);
    PlayerState &a = state.players[0], &b = state.players[1];
    for (double* field : {&state.ballX, &state.ballY, &state.ballVx, &state.ballVy, &state.clock, &state.phaseTime, &a.x, &a.y, &a.vy,
                          &a.footOffset, &a.cloneTime, &b.cloneTime, &b.x, &b.headContactAt}) {
      if (mm::nextRandom(random) % 2) *field = wild();
    }
    state.time = 10'000'000;
    advance(state, rules, {{&left, &right}}, 11'000'000, nullptr);
    EXPECT_GT(state.time, 10'980'000);
  }
}

}  // namespace match
