// A new name or password. The login that results is stored whatever becomes of the owner, who then hears how it ended.
#pragma once

#include <string>

#include "core/Ask.h"

void renameAccount(engine::Alive::Token owner, const std::string& name, Done done);
void changePassword(engine::Alive::Token owner, const std::string& password, Done done);
Body loginRequest(const std::string& username, const std::string& password);
