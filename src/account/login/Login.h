// A new name or password. What comes of it is stored whatever becomes of the owner, who hears of it within half a minute.
#pragma once

#include <string>

#include "core/Ask.h"
#include "core/StoredLines.h"

void renameAccount(engine::Alive::Token owner, const std::string& name, Done done);
void changePassword(engine::Alive::Token owner, const std::string& password, Done done);
StoredLines askedNames();  // by the account, while it may have any of them
Body loginRequest(const std::string& username, const std::string& password);
