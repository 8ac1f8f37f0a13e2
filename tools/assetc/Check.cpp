#include <algorithm>
#include <cmath>
#include <iostream>
#include <mutex>
#include <regex>
#include <set>

#include "Image.h"
#include "Job.h"
#include "List.h"
#include "Review.h"

namespace {

class Faults {
 public:
  void add(const std::string& where, const std::string& what) {
    const std::lock_guard hold(lock_);
    all_.insert(where + ": " + what);
  }
  bool none() const { return all_.empty(); }
  void print() const {
    for (const auto& fault : all_) std::cerr << fault << "\n";
  }

 private:
  std::mutex lock_;
  std::set<std::string> all_;
};

struct Pixels {
  int left, top, right, bottom;
};

Pixels scaled(const Region& r, double by) {
  const auto edge = [&](double at) { return static_cast<int>(std::lround(at * by)); };
  return {edge(r.x), edge(r.y), edge(r.x + r.width), edge(r.y + r.height)};
}

bool blank(const Image& image, const Pixels& p) {
  for (int y = p.top; y < std::min(p.bottom, image.height); ++y)
    for (int x = p.left; x < std::min(p.right, image.width); ++x)
      if (image.alpha(x, y) > 8) return false;
  return true;
}

// Whether there is solid paint along an edge, which means that the drawing has been cut off.
bool cutOff(const Image& image, const Pixels& p) {
  constexpr int kSolid = 200, kEnough = 3;
  const auto runs = [&](int from, int to, auto alpha) {
    int count = 0;
    for (int at = from; at < to; ++at) count += alpha(at) > kSolid;
    return count >= kEnough;
  };
  const int right = std::min(p.right, image.width) - 1, bottom = std::min(p.bottom, image.height) - 1;
  return runs(p.left, right, [&](int x) { return image.alpha(x, p.top); }) ||
         runs(p.left, right, [&](int x) { return image.alpha(x, bottom); }) ||
         runs(p.top, bottom, [&](int y) { return image.alpha(p.left, y); }) ||
         runs(p.top, bottom, [&](int y) { return image.alpha(right, y); });
}

double difference(const Image& image, int a, int b) {
  double sum = 0;
  for (int y = 0; y < image.height; ++y)
    for (int shift = 0; shift < 32; shift += 8)
      sum += std::abs(static_cast<int>(image.at(a, y) >> shift & 255) - static_cast<int>(image.at(b, y) >> shift & 255));
  return sum / image.height;
}

// Whether a repeated picture shows its seam: the step from the last column to the first is bigger than all steps inside.
bool jumps(const Image& image) {
  double most = 0;
  for (int x = 1; x < image.width; ++x) most = std::max(most, difference(image, x - 1, x));
  return difference(image, image.width - 1, 0) > most * 1.1 + 4;
}

void checkPicture(const Asset& asset, const fs::path& target, bool drawn, bool mayReachEdge, const Report& report) {
  for (const auto& copy : copies(asset)) {
    const auto read = readPackaged(target, copy.path, readPng, report);
    if (!read) continue;
    const Image& image = *read;
    const int width = static_cast<int>(std::ceil(asset.width * copy.pixelsPerPoint));
    const int height = static_cast<int>(std::ceil(asset.height * copy.pixelsPerPoint));
    if (image.width != width || image.height != height) report(copy.path, "has the wrong size");
    if (!drawn) continue;
    if (asset.isOpaque() && std::ranges::any_of(image.pixels, [](std::uint32_t p) { return p >> 24 != 255; }))
      report(copy.path, "is see-through");
    if (asset.noted("seamless") && !asset.noted("seamless not needed") && jumps(image)) report(copy.path, "jumps where it repeats");
    auto parts = regions(asset);
    if (parts.empty()) parts.push_back({0, 0, asset.width, asset.height});
    for (const auto& part : parts) {
      const auto pixels = scaled(part, copy.pixelsPerPoint);
      const auto place =
          parts.size() > 1 ? " at " + std::to_string(static_cast<int>(part.x)) + "," + std::to_string(static_cast<int>(part.y)) : "";
      if (!asset.noted("blank on purpose") && blank(image, pixels)) report(copy.path + place, "is blank");
      if (!mayReachEdge && !asset.isOpaque() && copy.path == copies(asset).front().path && cutOff(image, pixels))
        report(copy.path + place, "is cut off at an edge");
    }
  }
}

void checkSizes(const List& list, Faults& faults) {
  static const std::regex same(R"(same (size|width|height) as ([^;, ]+\.(?:png|jpg)))");
  for (const auto& asset : list.assets)
    for (std::sregex_iterator at(asset.notes.begin(), asset.notes.end(), same), end; at != end; ++at) {
      const auto* other = list.find((*at)[2].str());
      if (!other)
        faults.add(asset.file, "has the size of " + (*at)[2].str() + ", which is not listed");
      else if (((*at)[1] != "height" && asset.width != other->width) || ((*at)[1] != "width" && asset.height != other->height))
        faults.add(asset.file, "differs in size from " + other->file);
    }
}

// Finds file names in the sources that the list lacks. The code may put a name together, like "logo-%s.png", or quote only its end.
void checkSources(const List& list, const fs::path& sources, Faults& faults) {
  static const std::regex quoted(R"re("([^"\n]*\.(?:png|jpg|wav|mp3|plist|ttf|otf))")re");
  if (!fs::exists(sources)) return;
  for (const auto& entry : fs::recursive_directory_iterator(sources)) {
    // The engine's top folder names files only as examples.
    if (!entry.is_regular_file() || entry.path().parent_path().filename() == "engine") continue;
    const auto content = readFile(entry.path()).value_or("");
    for (std::sregex_iterator at(content.begin(), content.end(), quoted), end; at != end; ++at) {
      const auto name = (*at)[1].str();
      std::string pattern;
      for (size_t i = 0; i < name.size(); ++i) {
        const bool placeholder = name[i] == '%' || name[i] == '{';
        if (placeholder)
          pattern += ".*", i = name[i] == '{' ? name.find('}', i) : i + 1;
        else
          pattern += std::string(std::isalnum(static_cast<unsigned char>(name[i])) ? "" : "\\") + name[i];
      }
      const std::regex wanted("(.*)" + pattern);
      const auto fits = [&](const Asset& asset) {
        return std::ranges::any_of(copies(asset), [&](const Copy& copy) { return std::regex_match(copy.path, wanted); });
      };
      if (std::ranges::none_of(list.assets, fits) && std::ranges::none_of(list.onlyNamed, fits))
        faults.add(entry.path().string(), name + " is not in the list");
    }
  }
}

}  // namespace

bool check(const fs::path& source, const fs::path& target) {
  const auto list = readList(source / "assets.tsv");
  const auto recipes = readRecipes(source / "art/pictures", list);
  Studio studio(source / "art", drawnPictures(recipes));
  std::set<std::string> drawn, reaching;
  for (const auto& recipe : recipes) {
    drawn.insert(recipe.file);
    if (studio.reachesEdge(recipe.drawing)) reaching.insert(recipe.file);
  }
  Faults faults;
  const Report report = [&](const std::string& where, const std::string& what) { faults.add(where, what); };
  eachInThreads(list.assets.size(), [&](size_t i) {
    const Asset& asset = list.assets[i];
    const char* missing = asset.isPicture() ? "is missing" : "is made by nothing in audio/recipes.txt or plain/";
    for (const auto& copy : copies(asset))
      if (!fs::exists(target / copy.path)) faults.add(copy.path, missing);
    if (!asset.isPicture()) return;
    if (!drawn.contains(asset.file)) faults.add(asset.file, "has no drawing in art/pictures/");
    checkPicture(asset, target, drawn.contains(asset.file), reaching.contains(asset.file), report);
  });
  checkSounds(list, target, report);
  checkTexts(source, report);
  checkData(list, target, report);
  checkSizes(list, faults);
  checkSources(list, source.parent_path() / "src", faults);
  faults.print();
  return faults.none();
}
