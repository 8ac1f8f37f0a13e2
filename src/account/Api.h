// All that the rest of the game may know of this feature.
#pragma once

#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "account/login/Api.h"
#include "account/settings/Api.h"

void startAccount();  // at launch: hears pushes, and resets what belongs to the account when that ends
