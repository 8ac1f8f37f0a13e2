#pragma once

#include <functional>
#include <string>

#include "core/Words.h"

struct Reply;

void openLogin(Fn closed = {});
void openSignup(std::function<void(std::string username, std::string password)> signedUp);
void openTutorialEnd();

// Sends the stored login. If it is refused, tries the names that the player has asked for, because a change may have gone unanswered.
void logInAsStored(Alive::Token owner, std::function<void(const Reply&)> done);
bool isSessionOnlyKey();       // only this session still opens the account: don't end it
bool mustKeepSession();        // if `isSessionOnlyKey`, shows an alert and returns true
void forgetPasswordInDoubt();  // call it when the session has ended, or the player logs in by hand
std::string whyLoginFailed();  // and what the player can do
void takeLoginOfProfile();     // call it for each profile that comes, because the logins at match servers need the current name
