// Which sounds the game has played so far.
#pragma once

#include <algorithm>
#include <string>

#include "engine/Testing.h"

// By the name that `sound` takes, like "wrong.wav".
inline int timesPlayed(const engine::TestApp& t, const std::string& sound) { return int(std::ranges::count(t.played(), "audio/" + sound)); }
