#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

using Scope = std::map<std::string, std::string, std::less<>>;

// Replaces each ${formula}. Values are texts, numbers or colours: ${w-8}, ${face*.8} (darker), ${side==left}, ${random(i,0,9)},
// ${pick(i,#fff,#000)}.
std::string fill(std::string_view text, const Scope& scope);
double number(std::string_view text);
std::uint32_t colour(std::string_view hex);
