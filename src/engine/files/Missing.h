#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Reports a packaged file that was not found. Prints each only once. A test that leaves any on the list fails.
void reportMissing(std::string_view kind, std::string_view file, std::string_view why = {});
std::vector<std::string> takeMissing();

}  // namespace engine
