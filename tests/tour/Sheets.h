// Contact sheets: pictures of the screen side by side, each under its name.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/draw/Image.h"

class Sheets {
 public:
  struct Cell {
    std::string name;
    engine::Image picture;
  };

  void add(const std::string& name);                   // what is shown now
  void save(const std::filesystem::path& base) const;  // as base-1.jpg, base-2.jpg, ...

 private:
  std::vector<Cell> cells_;
};
