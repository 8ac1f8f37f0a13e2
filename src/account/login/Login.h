// Asks for a new name or password. The result is stored even if the owner has gone. After half a minute of silence, `done` runs anyway.
#pragma once

#include <string>

#include "core/Ask.h"
#include "core/StoredLines.h"

void renameAccount(engine::Alive::Token owner, const std::string& name, Done done);
void changePassword(engine::Alive::Token owner, const std::string& password, Done done);
StoredLines askedNames();  // names that the player has asked for, while the account may have any of them
Body loginRequest(const std::string& username, const std::string& password);

// Older versions dropped all letters of a new password beyond this limit, but its player may still type them.
inline constexpr size_t formerPasswordLimit = 16;
