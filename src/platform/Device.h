#pragma once

#include <string>

namespace platform {

std::string deviceCountry();  // "TR"; empty when it is not known

}  // namespace platform
