#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A packaged file that was asked for in vain. Each is told once; what a test leaves on the list lets it fail.
void reportMissing(std::string_view kind, std::string_view file, std::string_view why = {});
std::vector<std::string> takeMissing();

}  // namespace engine
