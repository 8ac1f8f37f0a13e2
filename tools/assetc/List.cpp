#include "List.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <regex>
#include <set>
#include <stdexcept>

#include "Xml.h"

namespace {

constexpr std::string_view kItems = "zebitems/player-{hd,sd}/";

Region region(std::string_view text) {
  const auto parts = split(text, ',');
  if (parts.size() != 4) throw std::runtime_error("a region is x,y,width,height");
  return {number(parts[0]), number(parts[1]), number(parts[2]), number(parts[3])};
}

// "3/50x40" is the fourth cell of that size, counted row by row.
Region cell(std::string_view text, const Asset& sheet) {
  const auto slash = text.find('/'), by = text.find('x', slash);
  if (by == text.npos) return region(text);
  const double index = number(text.substr(0, slash)), width = number(text.substr(slash + 1, by - slash - 1));
  const double height = number(text.substr(by + 1)), columns = std::floor(sheet.width / width);
  return {std::fmod(index, columns) * width, std::floor(index / columns) * height, width, height};
}

}  // namespace

bool Asset::isOpaque() const { return kind == "photo-like background" || noted("opaque") || noted("no transparent pixel"); }

std::vector<Copy> copies(const Asset& asset) {
  if (asset.kind == "sound" || asset.kind == "music") return {{"audio/" + asset.file, 0}};
  if (asset.kind == "particle") return {{"particle/" + asset.file, 0}};
  if (!asset.isPicture()) return {{asset.file, 0}};
  if (asset.noted("item folder")) {
    const auto part = asset.file.substr(asset.file.find('/'));
    return {{"zebitems/player-hd" + part, 2}, {"zebitems/player-sd" + part, 1}};
  }
  std::vector<Copy> all;
  if (!asset.noted("standard copy only")) all.push_back({"texture/" + asset.file, 2});
  if (!asset.noted("high-definition copy only")) all.push_back({"texture-sd/" + asset.file, 1});
  return all;
}

const Asset* List::find(std::string_view file) const {
  const auto found = std::ranges::find(assets, file, &Asset::file);
  return found == assets.end() ? nullptr : &*found;
}

List readList(const fs::path& file) {
  List list;
  eachLine(file, [&](const std::string& line, int number) {
    if (line.empty() || line[0] == '#' || line.starts_with("path\t")) return;
    auto fields = split(line, '\t');
    if (fields.size() != 6) throw std::runtime_error("a line has six columns, with tabs between, even if the last is empty");
    Asset asset{.kind = fields[1], .shows = fields[3], .group = fields[4], .notes = fields[5], .line = number};
    if (fields[0].starts_with(kItems)) fields[0].replace(0, kItems.size(), "player/"), asset.notes += "; item folder";
    if (asset.isPicture()) {
      const auto by = fields[2].find('x');
      asset.exact = fields[2][0] != '~';
      asset.width = ::number(fields[2].substr(!asset.exact, by - !asset.exact));
      asset.height = ::number(fields[2].substr(by + 1));
    }
    if (fields[2].ends_with(" s")) asset.seconds = ::number(fields[2].substr(1, fields[2].size() - 3));
    auto& all = asset.noted("not packaged:") ? list.onlyNamed : list.assets;
    for (auto& name : family(fields[0])) all.push_back(asset), all.back().file = std::move(name);
  });
  return list;
}

std::vector<Region> regions(const Asset& sheet) {
  static const std::regex four(R"((\d+(?:\.\d+)?),(\d+(?:\.\d+)?),(\d+(?:\.\d+)?),(\d+(?:\.\d+)?))");
  std::vector<Region> all;
  if (sheet.kind != "sheet") return all;
  for (std::sregex_iterator at(sheet.notes.begin(), sheet.notes.end(), four), end; at != end; ++at) all.push_back(region(at->str()));
  return all;
}

static void addRecipes(std::vector<Recipe>& recipes, const fs::path& file, const List& list) {
  std::map<std::string_view, const Asset*> known;
  for (const auto& asset : list.assets) known.emplace(asset.file, &asset);
  eachLine(file, [&](const std::string& line, int number) {
    auto fields = words(line);
    if (fields.empty() || fields[0].first[0] == '#') return;
    if (fields.size() < 2) throw std::runtime_error("a line is: path drawing key=value ...");
    const auto names = family(fields[0].first), drawings = family(fields[1].first);
    for (size_t i = 0; i < names.size(); ++i) {
      const auto at = names[i].find('@');
      Recipe recipe{.name = names[i], .file = names[i].substr(0, at), .drawing = drawings[i % drawings.size()]};
      recipe.where = file.string() + ":" + std::to_string(number);
      const auto asset = known.find(recipe.file);
      if (asset == known.end()) throw std::runtime_error(recipe.file + " is not in assets.tsv");
      if (at != names[i].npos) recipe.region = cell(names[i].substr(at + 1), *asset->second);
      for (size_t k = 2; k < fields.size(); ++k) {
        const auto values = choices(fields[k].second);
        if (names.size() % values.size()) throw std::runtime_error(fields[k].first + " has " + std::to_string(values.size()) + " values");
        recipe.values[fields[k].first] = escaped(values[i % values.size()]);
      }
      recipes.push_back(std::move(recipe));
    }
  });
}

std::vector<Recipe> readRecipes(const fs::path& folder, const List& list) {
  const std::set<fs::path> files(fs::directory_iterator(folder), fs::directory_iterator{});
  std::vector<Recipe> recipes;
  for (const auto& file : files) addRecipes(recipes, file, list);
  return recipes;
}

Studio::Pictures drawnPictures(const std::vector<Recipe>& recipes) {
  Studio::Pictures pictures;
  for (const auto& recipe : recipes) pictures[recipe.name] = {recipe.drawing, recipe.values};
  return pictures;
}
