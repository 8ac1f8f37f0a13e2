#pragma once

// The version of the game, as the servers are told it.
inline constexpr const char* gameVersion = "32.13";
inline constexpr int gameVersionCode = 321300;
