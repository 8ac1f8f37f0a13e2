// Pictures: loading them, and naming a part of one.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Types.h"

namespace engine {

class Texture;
using TextureRef = std::shared_ptr<Texture>;

TextureRef texture(std::string_view file);  // cached; null = missing or no picture
// These decode on a thread, and call back even after failure, with null.
void loadTexture(std::string file, std::function<void(TextureRef)> done);
void textureFromBytes(std::string bytes, std::function<void(TextureRef)> done);
void dropUnusedTextures();
void pictureScale(float pixelsPerUnit);

struct Art {  // what to show: "a.png", {"sheet.png", region}, a texture
  Art(const char* file) : file(file) {}
  Art(std::string file, Rect region = {}) : file(std::move(file)), region(region) {}
  Art(TextureRef t, Rect region = {}) : texture(std::move(t)), region(region) {}
  std::string file{};
  TextureRef texture{};
  Rect region{};  // units from the top left
};

// A picture on the graphics chip. Only its size is read at first; pixels are decoded at the first drawing.
class Texture {
 public:
  virtual ~Texture() = default;
  virtual Vec2 size() const = 0;  // in units
  virtual Vec2 pixelSize() const = 0;
  virtual void smooth(bool on) = 0;  // linear sampling, on at first
  virtual unsigned handle() = 0;     // for the renderer: decoded and on the chip from here on
};

}  // namespace engine
