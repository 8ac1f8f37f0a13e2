// What the device remembers of the player's team from one run to the next.
#pragma once

#include "core/Stored.h"

namespace kept {
inline Stored<int> seenInviteCount() { return Stored<int>("SeenInviteCount"); }
inline Stored<bool> isTeamStatusKnown() { return Stored<bool>("isTeamStatusKnown"); }
inline Stored<bool> isThereATeam() { return Stored<bool>("isThereATeam"); }
inline Stored<std::string> lastTeamName() { return Stored<std::string>("lastTeamName"); }
}  // namespace kept
