#pragma once

#include <string>
#include <string_view>

namespace platform {

// For what must not rest in the clear. On the desktop: encrypted under a random key in a file of its own. False: nothing has changed.
bool secretPut(std::string_view key, std::string_view text);
std::string secretGet(std::string_view key);
bool secretErase(std::string_view key);

}  // namespace platform
