#pragma once

#include <cstdlib>
#include <functional>
#include <string>

#include "engine/Files.h"
#include "engine/Testing.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"

// Pictures that a test draws itself, and what became of them on screen.
namespace engine {

// Saves a picture where `texture` finds it. `ink` gives the colour at a point, in units from the top left.
inline void savePicture(const std::string& name, Vec2 units, float pixelsPerUnit, const std::function<Color(Vec2)>& ink) {
  constexpr int fine = 2;  // samples along each side of a pixel
  Image image{int(units.x * pixelsPerUnit), int(units.y * pixelsPerUnit)};
  for (int y = 0; y < image.h; ++y)
    for (int x = 0; x < image.w; ++x) {
      int sum[4]{};
      for (int i = 0; i < fine * fine; ++i) {
        const Color c = ink(Vec2{float(x) + (float(i % fine) + 0.5f) / fine, float(y) + (float(i / fine) + 0.5f) / fine} / pixelsPerUnit);
        const int part[]{c.r * c.a / 255, c.g * c.a / 255, c.b * c.a / 255, c.a};
        for (int k = 0; k < 4; ++k) sum[k] += part[k];
      }
      for (int v : sum) image.rgba.push_back(uint8_t(v / (fine * fine)));
    }
  writeFile(name, encodePng(image));
}

// The whole frame as it is drawn now.
struct Shot {
  explicit Shot(TestApp& t) {
    t.pixel({});
    image = Screen::image();
  }
  Color at(Vec2 p) const { return image.at(int(p.x), image.h - 1 - int(p.y)); }
  Image image;
};

inline int apart(Color a, Color b) { return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}); }

// The largest difference of any pixel.
inline int apart(const Shot& a, const Shot& b) {
  int most = 0;
  for (size_t i = 0; i < a.image.rgba.size(); ++i) most = std::max(most, std::abs(a.image.rgba[i] - b.image.rgba[i]));
  return most;
}

}  // namespace engine
