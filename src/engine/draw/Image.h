#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Types.h"

namespace engine {

inline constexpr int largestPicture = 4096;  // pixels a side

struct PictureSize {
  int w = 0, h = 0;
};
// Of a PNG or JPEG file, whatever its name; nothing for anything else, and for pictures that are too large.
std::optional<PictureSize> pictureSize(const std::string& path);

struct Image {  // top row first
  int w = 0, h = 0;
  std::vector<uint8_t> rgba{};  // premultiplied
  bool opaque = false;
  explicit operator bool() const { return !rgba.empty(); }
  Color at(int x, int y) const {  // from the upper left
    const uint8_t* p = &rgba[(size_t(y) * size_t(w) + size_t(x)) * 4];
    return {p[0], p[1], p[2], p[3]};
  }
};
Image readPicture(const std::string& path);   // any thread; empty if `pictureSize` returns nothing, or if the file is damaged
Image decodePicture(std::string_view bytes);  // likewise
std::string encodePng(const Image& image);
std::string encodeJpeg(const Image& image);  // on black

}  // namespace engine
