// Asks for a new name or password. The result is stored even if the owner has gone. After half a minute of silence, `done` runs anyway.
#pragma once

#include <string>

#include "core/Ask.h"
#include "core/StoredLines.h"

void renameAccount(engine::Alive::Token owner, const std::string& name, Done done);
void changePassword(engine::Alive::Token owner, const std::string& password, Done done);
StoredLines askedNames();  // names that the player has asked for, while the account may have any of them
Body loginRequest(const std::string& username, const std::string& password);

// What older versions stored of a typed password: they took no more letters once they had 16 bytes.
std::string formerPassword(const std::string& typed);
