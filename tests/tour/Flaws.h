// Finds flaws of a screen that a program can see.
#pragma once

#include <string>
#include <vector>

// The flaws of what is shown now, one sentence each. With `parks`, things may lie wholly outside the frame.
std::vector<std::string> flawsOnScreen(bool parks);
