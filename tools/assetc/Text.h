#pragma once
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

std::optional<std::string> readFile(const fs::path& path);
void writeFile(const fs::path& path, std::string_view content);  // whole or not at all

// An error that `take` throws gets the line's place, "file:number: ", in front.
void eachLine(const fs::path& file, const std::function<void(const std::string& line, int number)>& take);

std::vector<std::string> split(std::string_view text, char separator);
std::vector<std::pair<std::string, std::string>> words(std::string_view text);  // word key=value key="two words"
std::vector<std::string> choices(std::string_view text);                        // a,b,c or 1..5
std::vector<std::string> family(std::string_view name);                         // {a,b}/{1..3}.png: the first changes slowest
std::uint64_t digest(std::string_view text, std::uint64_t seed = 0);
