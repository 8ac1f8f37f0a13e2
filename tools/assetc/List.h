#pragma once
#include <optional>
#include <string>
#include <vector>

#include "Drawing.h"
#include "Text.h"

struct Asset {
  std::string file{}, kind{}, shows{}, group{}, notes{};
  double width = 0, height = 0;
  bool exact = false;  // false: a size with ~, which follows from the drawing
  double seconds = 0;  // of a sound, roughly
  int line = 0;        // members of a family share it

  bool isPicture() const { return kind == "picture" || kind == "sheet" || kind == "photo-like background"; }
  bool isOpaque() const;
  bool noted(std::string_view words) const { return notes.find(words) != notes.npos; }
};

struct Copy {
  std::string path;
  int pixelsPerPoint;
};
std::vector<Copy> copies(const Asset& asset);

// assets.tsv: every packaged file.
struct List {
  std::vector<Asset> assets;
  std::vector<Asset> onlyNamed;  // the code names them but never loads them, so they are not made
  const Asset* find(std::string_view file) const;
};
List readList(const fs::path& file);

struct Region {
  double x, y, width, height;
  bool operator==(const Region&) const = default;
};
std::vector<Region> regions(const Asset& sheet);  // as its notes give them

// art/pictures/*.tsv: what each picture, or each region of a sheet, is drawn with.
struct Recipe {
  std::string name{}, file{}, drawing{};  // a region's name is its file's with @ and the place
  Scope values{};
  std::optional<Region> region{};
  std::string where{};  // file and line
};
std::vector<Recipe> readRecipes(const fs::path& folder, const List& list);
Studio::Pictures drawnPictures(const std::vector<Recipe>& recipes);
