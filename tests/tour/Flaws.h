// What can be told to be wrong with a screen without looking at it.
#pragma once

#include <string>
#include <vector>

// Of what is shown now, one sentence each. `parks`: what lies wholly outside the frame is meant to.
std::vector<std::string> flawsOnScreen(bool parks);
