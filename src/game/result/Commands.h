#pragma once
// What the result asks the server.

namespace command {
inline constexpr int matchHistory = 7117;
}
