#pragma once

#include <string>

// "Create  50": in every language the price stands on the right, before its coin or diamond.
std::string withPrice(const std::string& words, const std::string& price);
