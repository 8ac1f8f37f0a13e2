#include "Image.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <istream>
#include <memory>
#include <sstream>

#include "Colors.h"

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

uint32_t bigEndian(const unsigned char* p, int bytes) {
  uint32_t value = 0;
  while (bytes--) value = value << 8 | *p++;
  return value;
}

template <size_t N>
bool take(std::istream& file, std::array<unsigned char, N>& to) {
  return bool(file.read(reinterpret_cast<char*>(to.data()), N));
}

std::optional<PictureSize> pngSize(std::istream& file) {
  std::array<unsigned char, 24> head;
  if (!take(file, head) || std::string_view(reinterpret_cast<char*>(&head[1]), 3) != "PNG") return {};
  return PictureSize{int(bigEndian(&head[16], 4) & 0x7fffffff), int(bigEndian(&head[20], 4) & 0x7fffffff)};
}

// The size stands in the frame header, behind any number of other segments.
std::optional<PictureSize> jpegSize(std::istream& file) {
  file.seekg(2);
  while (file.get() == 0xff) {
    int kind = 0xff;
    while (kind == 0xff) kind = file.get();
    std::array<unsigned char, 7> head;
    if (!take(file, head)) return {};
    if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc)
      return PictureSize{int(bigEndian(&head[5], 2)), int(bigEndian(&head[3], 2))};
    file.seekg(std::streamoff(bigEndian(&head[0], 2)) - std::streamoff(head.size()), std::ios::cur);
  }
  return {};
}

// True if nothing shines through.
bool premultiply(std::vector<uint8_t>& rgba) {
  bool opaque = true;
  for (uint8_t *p = rgba.data(), *end = p + rgba.size(); p != end; p += 4) {
    if (p[3] == 255) continue;
    opaque = false;
    for (int c = 0; c < 3; ++c) p[c] = shade(p[c], p[3]);
  }
  return opaque;
}

Surface surfaceOf(std::vector<uint8_t>& rgba, int w, int h) {
  return {SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), w, h, 32, w * 4, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface};
}

template <class Write>
std::string encode(std::vector<uint8_t> rgba, int w, int h, Write write) {
  std::string file(rgba.size() + rgba.size() / 8 + 65536, '\0');  // no encoder makes more of it
  Surface surface = surfaceOf(rgba, w, h);
  SDL_RWops* out = SDL_RWFromMem(file.data(), int(file.size()));
  bool done = surface && write(surface.get(), out) == 0;
  file.resize(done ? size_t(SDL_RWtell(out)) : 0);
  SDL_RWclose(out);
  return file;
}

}  // namespace

std::optional<PictureSize> pictureSize(std::istream& file) {
  int first = file.peek();
  auto size = first == 0x89 ? pngSize(file) : first == 0xff ? jpegSize(file) : std::nullopt;
  if (size && (size->w < 1 || size->h < 1 || size->w > largestPicture || size->h > largestPicture)) size.reset();
  return size;
}

Image decodePicture(std::string_view bytes) {
  static const int ready = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);  // once, before several threads decode
  std::istringstream head{std::string(bytes.substr(0, 1 << 20))};
  if (!ready || !pictureSize(head)) return {};
  Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface);
  if (!read) return {};
  Image image{read->w, read->h, std::vector<uint8_t>(size_t(read->w) * size_t(read->h) * 4)};
  const Surface plain = surfaceOf(image.rgba, image.w, image.h);
  SDL_SetSurfaceBlendMode(read.get(), SDL_BLENDMODE_NONE);
  if (SDL_BlitSurface(read.get(), nullptr, plain.get(), nullptr) != 0) return {};
  image.opaque = premultiply(image.rgba);
  return image;
}

std::string encodePng(const Image& image) {
  auto rgba = image.rgba;
  for (size_t i = 0; i < rgba.size(); i += 4)
    if (int a = rgba[i + 3]; a && a < 255)
      for (size_t c = i; c < i + 3; ++c) rgba[c] = uint8_t(std::min(255, (rgba[c] * 255 + a / 2) / a));
  return encode(std::move(rgba), image.w, image.h, [](SDL_Surface* s, SDL_RWops* out) { return IMG_SavePNG_RW(s, out, 0); });
}

std::string encodeJpeg(const Image& image) {
  return encode(image.rgba, image.w, image.h, [](SDL_Surface* s, SDL_RWops* out) { return IMG_SaveJPG_RW(s, out, 0, 90); });
}

}  // namespace engine
