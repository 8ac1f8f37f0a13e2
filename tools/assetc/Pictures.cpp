#include <iostream>
#include <map>
#include <memory>
#include <mutex>

#include "Drawing.h"
#include "Image.h"
#include "Job.h"
#include "List.h"

namespace {

struct Part {
  Drawing drawing;
  int x = 0, y = 0;  // pixels at two a point
};

std::uint64_t digestOf(const std::vector<Part>& parts, std::uint64_t fonts) {
  std::uint64_t all = 0;
  const auto add = [&](auto... numbers) { ((all = digest(std::to_string(numbers), all)), ...); };
  for (const auto& part : parts) {
    add(part.x, part.y, part.drawing.width, part.drawing.height);
    for (const auto& [svg, look] : part.drawing.layers) {
      all = digest(svg, all);
      if (svg.find("<text") != svg.npos) all = digest("", all ^ fonts);
      if (!look.any()) continue;
      add(look.outline, look.lip, look.bevel, look.glow, look.opacity);
      all = digest(look.flat, digest(look.edge, all));
    }
  }
  return all;
}

Image painted(const Asset& asset, const std::vector<Part>& parts) {
  if (parts.size() == 1 && !parts[0].x && !parts[0].y) return paint(parts[0].drawing, 2);
  Image sheet(static_cast<int>(asset.width * 2), static_cast<int>(asset.height * 2));
  for (const auto& part : parts) put(sheet, paint(part.drawing, 2), part.x, part.y);
  return sheet;
}

std::vector<std::string> made(const Asset& asset, const std::vector<Part>& parts) {
  const auto full = painted(asset, parts);
  std::vector<std::string> contents;
  for (const auto& copy : copies(asset)) contents.push_back(png(copy.pixelsPerPoint == 2 ? full : half(full), asset.isOpaque()));
  return contents;
}

std::uint64_t digestOfFonts(const fs::path& folder) {
  std::map<std::string, std::string> fonts;
  for (const auto& entry : fs::directory_iterator(folder)) fonts[entry.path().filename()] = readFile(entry.path()).value_or("");
  std::uint64_t all = 0;
  for (const auto& [name, content] : fonts) all = digest(content, digest(name, all));
  return all;
}

}  // namespace

std::vector<Job> pictureJobs(const fs::path& source) {
  const auto list = std::make_shared<List>(readList(source / "assets.tsv"));
  const auto all = readRecipes(source / "art/pictures", *list);
  std::map<std::string_view, std::vector<const Recipe*>> recipes;
  for (const auto& recipe : all) recipes[recipe.file].push_back(&recipe);
  Studio studio(source / "art", drawnPictures(all));
  useFonts((source / "fonts").string());
  const auto fonts = digestOfFonts(source / "fonts");

  std::vector<const Asset*> pictures;
  for (const auto& asset : list->assets)
    if (asset.isPicture()) pictures.push_back(&asset);
  std::vector<Job> jobs(pictures.size());
  std::vector<std::string> failures(pictures.size());
  eachInThreads(pictures.size(), [&](size_t i) {
    const Asset& asset = *pictures[i];
    std::vector<Part> parts;
    const auto found = recipes.find(asset.file);
    std::string place;
    try {
      if (found == recipes.end())
        parts.push_back({studio.draw("missing", {{"name", escaped(asset.file)}}, asset.width, asset.height)});
      else
        for (const auto* recipe : found->second) {
          place = recipe->where + ": ";
          const auto area = recipe->region.value_or(Region{0, 0, asset.width, asset.height});
          parts.push_back({studio.draw(recipe->drawing, recipe->values, area.width, area.height), static_cast<int>(area.x * 2),
                           static_cast<int>(area.y * 2)});
        }
    } catch (const std::exception& e) { failures[i] = place + e.what(); }
    for (const auto& copy : copies(asset)) jobs[i].files.push_back(copy.path);
    jobs[i].digest = digestOf(parts, fonts);
    jobs[i].make = [list, &asset, parts = std::move(parts), failure = failures[i]] {
      if (!failure.empty()) throw std::runtime_error(failure);
      return made(asset, parts);
    };
  });
  return jobs;
}
