// What the device remembers of the player's team from one run to the next.
#pragma once

#include "core/Stored.h"

namespace kept {
inline Stored<int> seenInviteCount() { return Stored<int>(Of::Account, "SeenInviteCount"); }
inline Stored<bool> isTeamStatusKnown() { return Stored<bool>(Of::Account, "isTeamStatusKnown"); }
inline Stored<bool> isThereATeam() { return Stored<bool>(Of::Account, "isThereATeam"); }
inline Stored<std::string> lastTeamName() { return Stored<std::string>(Of::Account, "lastTeamName"); }
}  // namespace kept
