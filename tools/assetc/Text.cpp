#include "Text.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

std::optional<std::string> readFile(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  std::ostringstream content;
  content << in.rdbuf();
  return std::move(content).str();
}

void writeFile(const fs::path& path, std::string_view content) {
  const fs::path fresh = path.string() + ".part";  // the next writer takes over what a killed one has left
  fs::create_directories(path.parent_path());
  std::ofstream out(fresh, std::ios::binary);
  out << content;
  out.close();
  if (!out) throw std::runtime_error("can't write " + path.string());
  fs::rename(fresh, path);
}

void eachLine(const fs::path& file, const std::function<void(const std::string& line, int number)>& take) {
  const auto content = readFile(file);
  if (!content) throw std::runtime_error("can't read " + file.string());
  int number = 0;
  for (const auto& line : split(*content, '\n')) {
    ++number;
    try {
      take(line, number);
    } catch (const std::exception& e) { throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + e.what()); }
  }
}

std::vector<std::string> split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  while (true) {
    const auto end = text.find(separator);
    parts.emplace_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
  }
}

std::vector<std::pair<std::string, std::string>> words(std::string_view text) {
  std::vector<std::pair<std::string, std::string>> found;
  std::string key, value;
  bool quoted = false, inValue = false, any = false;
  const auto finish = [&] {
    if (any) found.emplace_back(std::exchange(key, {}), std::exchange(value, {}));
    inValue = any = false;
  };
  for (const char c : text) {
    if (c == '"')
      quoted = !quoted;
    else if (!quoted && (c == ' ' || c == '\t'))
      finish();
    else if (!quoted && c == '=' && !inValue)
      inValue = true;
    else
      (inValue ? value : key) += c, any = true;
  }
  finish();
  if (quoted) throw std::runtime_error("a quote is not closed");
  return found;
}

std::vector<std::string> choices(std::string_view text) {
  std::vector<std::string> all;
  for (const auto& part : split(text, ',')) {
    const auto dots = part.find("..");
    if (dots == part.npos) {
      all.push_back(part);
      continue;
    }
    const int from = std::stoi(part.substr(0, dots)), to = std::stoi(part.substr(dots + 2));
    for (int i = from; i <= to; ++i) all.push_back(std::to_string(i));
  }
  return all;
}

std::vector<std::string> family(std::string_view name) {
  const auto open = name.find('{');
  std::vector<std::string> inside;
  size_t close = open, start = open + 1;
  for (int depth = 0; close < name.size(); ++close) {
    depth += (name[close] == '{') - (name[close] == '}');
    if (depth > 1 || (depth == 1 && name[close] != ',') || close == open) continue;
    const auto part = name.substr(start, close - start);
    for (auto& choice : part.find('{') == part.npos ? choices(part) : family(part)) inside.push_back(std::move(choice));
    start = close + 1;
    if (!depth) break;
  }
  if (close >= name.size()) return {std::string(name)};
  std::vector<std::string> all;
  const auto rest = family(name.substr(close + 1));
  for (const auto& choice : inside)
    for (const auto& end : rest) all.push_back(std::string(name.substr(0, open)) + choice + end);
  return all;
}

std::uint64_t digest(std::string_view text, std::uint64_t seed) {
  std::uint64_t value = seed ^ 0xCBF29CE484222325ull;
  while (text.size() >= 8) {
    std::uint64_t eight;
    text.copy(reinterpret_cast<char*>(&eight), 8);
    value = (value ^ eight) * 0x9E3779B97F4A7C15ull;
    value ^= value >> 29;
    text.remove_prefix(8);
  }
  for (const char c : text) value = (value ^ static_cast<unsigned char>(c)) * 0x100000001B3ull;
  return value ^ (value >> 32);
}
