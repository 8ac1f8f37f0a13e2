#pragma once

#include "Stadium.h"
