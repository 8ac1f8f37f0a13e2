#pragma once

#include "Intro.h"
#include "Register.h"
#include "Splash.h"
