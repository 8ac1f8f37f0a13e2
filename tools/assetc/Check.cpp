#include <iostream>

#include "List.h"
#include "Review.h"

bool check(const fs::path& source, const fs::path& target) {
  const auto list = readList(source / "assets.tsv");
  int missing = 0;
  for (const auto& asset : list.assets)
    for (const auto& copy : copies(asset))
      if (!fs::exists(target / copy.path)) ++missing, std::cerr << copy.path << " is missing\n";
  return missing == 0;
}
