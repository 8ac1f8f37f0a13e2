#pragma once

#include <string>

#include "core/Ask.h"

// Renames the account and stores the login that comes with it, whatever becomes of the owner, who then hears how it ended.
void renameAccount(engine::Alive::Token owner, const std::string& name, Done done);
void abandonRename();  // the session is over: the next one may be another account's
