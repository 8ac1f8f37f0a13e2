// Keeps stored names and values from being read at a glance.
#pragma once

#include <string>
#include <string_view>

// The name under which a protected value is stored, so that the plain names never appear in the store.
std::string encryptString(std::string_view name);

// A hash of the value, as text. Nothing stores one at present.
std::string encryptStringHash(std::string_view value);
