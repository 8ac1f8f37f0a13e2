#pragma once

namespace command {
inline constexpr int announcements = 5703;  // with a body: a vote
inline constexpr int comeBackStatus = 6017;
inline constexpr int completedEvent = 7300;
}  // namespace command
