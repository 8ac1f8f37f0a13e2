#pragma once

#include <string>
#include <string_view>

namespace platform {

std::string deviceLanguage();  // "tr"
std::string deviceCountry();   // "TR"; empty when it is not known
bool openUrl(std::string_view url);

}  // namespace platform
