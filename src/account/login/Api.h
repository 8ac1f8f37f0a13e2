#pragma once

#include <functional>
#include <string>

#include "core/Words.h"

struct Reply;

void openLogin(Fn closed = {});
void openSignup(std::function<void(std::string username, std::string password)> signedUp);
void openTutorialEnd();

// Sends the stored login. If that is refused, the account may have a name that it has asked for unheard: these are tried, too.
void logInAsStored(Alive::Token owner, std::function<void(const Reply&)> done);
void takeNameOfProfile();           // if it is one of these: match servers have a login of their own
std::string unconfirmedUsername();  // the latest of these; empty without one
