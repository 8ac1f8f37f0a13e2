// Keys and passwords are made when they are needed, so that none stands in the sources.
#pragma once

#include <string>

namespace standin {
std::string secretWord(int letters);
}
