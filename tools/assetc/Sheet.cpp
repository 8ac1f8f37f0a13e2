#include <algorithm>
#include <iostream>
#include <map>
#include <span>

#include "Drawing.h"
#include "Image.h"
#include "List.h"
#include "Review.h"
#include "Xml.h"

namespace {

constexpr int kWidth = 1280, kHeight = 1400, kGap = 16, kName = 18;

struct Shown {
  const Asset* asset;
  Image picture;
  bool plate;
  int x = 0, y = 0;
};

// A point is a pixel on the sheets of whole groups, two on a sheet of chosen files.
Image loaded(const Asset& asset, const fs::path& target, int pixelsPerPoint) {
  const auto copy = copies(asset).front();
  const auto bytes = readFile(target / copy.path);
  if (!bytes) return Image(40, 40);
  auto image = readPng(*bytes);
  if (copy.pixelsPerPoint > pixelsPerPoint) image = half(image);
  while (image.width > kWidth / 2 || image.height > kWidth / 2) image = half(image);
  return image;
}

std::string rectangle(double x, double y, double w, double h, const std::string& look) {
  return "<rect x=\"" + std::to_string(x) + "\" y=\"" + std::to_string(y) + "\" width=\"" + std::to_string(w) + "\" height=\"" +
         std::to_string(h) + "\" " + look + "/>";
}

// Families stay in one row, as far as it reaches. Takes what fits on one page, and returns how many that are.
size_t arrange(std::span<Shown> all, int& height) {
  int x = kGap, y = kGap, row = 0, line = 0;
  size_t count = 0;
  for (auto& one : all) {
    const int width = std::max(one.picture.width, 90) + kGap;
    if (x + width > kWidth || (one.asset->line != line && x > kWidth * 2 / 3)) x = kGap, y += row + kName + kGap, row = 0;
    if (count && y + one.picture.height > kHeight) break;
    ++count;
    line = one.asset->line;
    one.x = x, one.y = y;
    x += width;
    row = std::max(row, one.picture.height);
  }
  height = y + row + kName + kGap;
  return count;
}

std::string marks(const Shown& one) {
  std::string svg;
  if (one.plate)
    svg +=
        rectangle(one.x - 2, one.y - 2, one.picture.width + 4, one.picture.height + 4, "fill=\"none\" stroke=\"red\" stroke-width=\"4\"");
  const double scale = one.picture.width / one.asset->width;
  for (const auto& r : regions(*one.asset))
    svg += rectangle(one.x + r.x * scale, one.y + r.y * scale, r.width * scale, r.height * scale,
                     "fill=\"none\" stroke=\"#f0f\" stroke-width=\".7\"");
  auto name = one.asset->file.substr(0, one.asset->file.rfind('.'));
  const auto room = static_cast<size_t>(std::max(one.picture.width, 90) / 6);
  if (name.size() > room) name = "…" + name.substr(name.size() - room + 1);
  return svg + "<text x=\"" + std::to_string(one.x) + "\" y=\"" + std::to_string(one.y + one.picture.height + 13) + "\">" + escaped(name) +
         "</text>";
}

size_t drawPage(std::span<Shown> all, const fs::path& file) {
  int height = 0;
  all = all.first(arrange(all, height));
  Drawing ground{kWidth, static_cast<double>(height), {}}, names = ground;
  const auto svg = [&](const std::string& content) {
    return Layer{"<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 " + std::to_string(kWidth) + " " + std::to_string(height) +
                     "\" font-family=\"Rubik\" font-size=\"11\" fill=\"#fff\">" + content + "</svg>",
                 {}};
  };
  std::string halves = rectangle(0, 0, kWidth, height, "fill=\"#10192e\""), text;
  for (const auto& one : all) {
    halves += rectangle(one.x, one.y, one.picture.width, one.picture.height, "fill=\"#3aa655\"");
    halves += rectangle(one.x, one.y, one.picture.width / 2., one.picture.height, "fill=\"#1E3F8A\"");
    text += marks(one);
  }
  ground.layers.push_back(svg(halves));
  names.layers.push_back(svg(text));
  Image sheet = paint(ground, 1);
  for (const auto& one : all) put(sheet, one.picture, one.x, one.y);
  put(sheet, paint(names, 1), 0, 0);
  writeFile(file, png(sheet, true));
  std::cout << file.string() << "\n";
  return all.size();
}

// Pictures in use: several together, with texts.
void drawScenes(const fs::path& art, Studio studio, const fs::path& folder, const std::vector<std::string>& only) {
  for (const auto& entry : fs::directory_iterator(art / "scenes")) {
    const auto name = entry.path().stem().string();
    if (!only.empty() && std::ranges::find(only, name) == only.end()) continue;
    const auto size = parseXml(readFile(entry.path()).value_or(""));
    const auto scene = studio.draw("scenes/" + name, {}, number(size.get("width")), number(size.get("height")));
    writeFile(folder / ("scene-" + name + ".png"), png(paint(scene, 2), true));
    std::cout << (folder / ("scene-" + name + ".png")).string() << "\n";
  }
}

}  // namespace

void drawSheets(const fs::path& source, const fs::path& target, const std::vector<std::string>& only) {
  useFonts((source / "fonts").string());
  const auto folder = fs::absolute(target).parent_path() / "sheets";
  const auto list = readList(source / "assets.tsv");
  std::map<std::string, bool> drawn;
  const auto recipes = readRecipes(source / "art/pictures", list);
  for (const auto& recipe : recipes) drawn[recipe.file] = true;
  drawScenes(source / "art", Studio(source / "art", drawnPictures(recipes)), folder, only);
  std::map<std::string, std::vector<Shown>> groups;
  for (const auto& asset : list.assets) {
    if (!asset.isPicture()) continue;
    const bool wanted =
        only.empty() ||
        (drawn[asset.file] && std::ranges::any_of(only, [&](const auto& part) { return asset.file.find(part) != asset.file.npos; }));
    if (wanted)
      groups[only.empty() ? asset.group : "chosen"].push_back({&asset, loaded(asset, target, only.empty() ? 1 : 2), !drawn[asset.file]});
  }
  for (auto& [group, shown] : groups)
    for (size_t at = 0, page = 1; at < shown.size(); ++page)
      at += drawPage(std::span(shown).subspan(at), folder / (group + "-" + std::to_string(page) + ".png"));
}
