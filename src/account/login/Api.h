#pragma once

#include <functional>
#include <string>

#include "core/Words.h"

void openLogin(Fn closed = {});
void openSignup(std::function<void(std::string username, std::string password)> signedUp);
void openTutorialEnd();
