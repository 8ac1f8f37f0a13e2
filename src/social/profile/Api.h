#pragma once

#include "core/Words.h"

void showUserProfile(const std::string& userId);
void closeUserProfile();
