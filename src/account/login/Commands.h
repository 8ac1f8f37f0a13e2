#pragma once

namespace command {

inline constexpr int changePassword = 5604;
inline constexpr int changeUsername = 6025;

}  // namespace command
