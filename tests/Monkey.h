// A player without sense: taps, drags, types, presses the back key and leaves the game, while the server misbehaves.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/Testing.h"

class FakeServer;

struct Monkey {
  FakeServer* server = nullptr;  // delays, refuses, garbles and drops meanwhile
  std::function<void()> open{};  // your screen: at the start, and whenever the monkey is back on the bare home page
  int moves = 120;               // MONKEY_MOVES in the environment holds over it
  uint32_t seed = 1;             // likewise MONKEY_SEED
  int faultPercent = 15;         // of the requests
};

// The test fails when afterwards the loading overlay stays, or when the back key, the buttons and drags lead neither to the home page
// nor to the title. The failure names the seed, and its log has every move.
void letMonkeyLoose(engine::TestApp& t, Monkey monkey);
