#pragma once

#include <string>
#include <string_view>

namespace platform {

// Stores secrets encrypted. On the desktop their random key is in a file of its own. False means that nothing was changed.
bool secretPut(std::string_view key, std::string_view text);
std::string secretGet(std::string_view key);
bool secretErase(std::string_view key);

}  // namespace platform
