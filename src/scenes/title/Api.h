// The pages before the home page: the notices, the title, and the way to an account.
#pragma once

#include "Intro.h"
#include "Register.h"
#include "Splash.h"
