// Finds flaws of a screen that a program can see.
#pragma once

#include <string>
#include <vector>

// The flaws of what is shown now, one sentence each. `parks`: things that lie wholly outside the frame are meant to.
std::vector<std::string> flawsOnScreen(bool parks);
