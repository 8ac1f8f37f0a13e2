#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct Element {
  std::string name{}, text{};  // a piece of text has no name
  std::vector<std::pair<std::string, std::string>> attributes{};
  std::vector<Element> children{};

  std::string_view get(std::string_view key) const;
  const Element* find(std::string_view id) const;
};

Element parseXml(std::string_view text);
std::string escaped(std::string_view text);
