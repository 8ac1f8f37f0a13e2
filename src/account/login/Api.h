#pragma once

#include <functional>
#include <string>

#include "core/Words.h"

struct Reply;

void openLogin(Fn closed = {});
void openSignup(std::function<void(std::string username, std::string password)> signedUp);
void openTutorialEnd();

// Sends the stored login. If that is refused and a renaming has never heard its outcome, the new name is tried, too.
void logInAsStored(Alive::Token owner, std::function<void(const Reply&)> done);
std::string unconfirmedUsername();  // of such a renaming; empty without one
