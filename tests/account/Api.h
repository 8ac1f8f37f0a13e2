// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "account/login/Api.h"
#include "account/settings/Api.h"
