#pragma once

#include "engine/Testing.h"

// Leads to the bare home page, or to the title, as a patient player would: on each screen the back key, then each button in turn, then
// taps and swipes, while matches and connections take their time. The test fails where that leads nowhere or the loading overlay stays.
void findWayHome(engine::TestApp& t);
