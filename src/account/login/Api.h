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
bool isSessionOnlyKey();       // to the account: don't end it
bool mustKeepSession();        // true, and an alert, while that is so
void forgetPasswordInDoubt();  // its session has ended, or he logs in by hand
std::string whyLoginFailed();  // and what the player can do
void takeLoginOfProfile();     // of each that comes: match servers have a login of their own
