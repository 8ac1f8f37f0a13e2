#pragma once

#include "UserConsentManager.h"
