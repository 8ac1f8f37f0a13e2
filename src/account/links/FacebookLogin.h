#pragma once

#include <string>

#include "core/Ask.h"

// What the activity reports of a login. The token goes to the game server, encrypted, and nowhere else.
struct FacebookLogin {
  std::string token, id, name;
};

void askToLink(engine::Alive::Token owner, const FacebookLogin& login, Done done, bool overlay = true);
void showFacebookFailure();
