// A player without sense: taps, drags, types, presses the back key and leaves the game, while the server misbehaves.
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>

#include "engine/Testing.h"

class FakeServer;

struct Monkey {
  FakeServer* server = nullptr;  // if given, it delays, refuses and garbles answers, and drops lines
  std::function<void()> open{};  // your screen: at the start, and whenever the monkey is back on the bare home page
  int moves = 120;               // MONKEY_MOVES in the environment replaces it
  uint32_t seed = 1;             // MONKEY_SEED replaces it; the same seed plays the same run
  int faultPercent = 15;         // of the requests
  int outing = 0;                // moves after which it must find home, and `open` sends it out again; 0: only at the end
};

// The test fails if `findWayHome` can't get home afterwards. The failure names the seed, and its log has every move.
// Gives the names of the pages and popups that the monkey has been on.
std::set<std::string> letMonkeyLoose(engine::TestApp& t, Monkey monkey);

uint32_t monkeySeed(uint32_t other = 1);  // MONKEY_SEED, or else `other`; for a test whose set-up depends on the seed, too
