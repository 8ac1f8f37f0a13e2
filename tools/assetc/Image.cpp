#include "Image.h"

#include <fontconfig/fontconfig.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#include "Effects.h"

namespace {

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;

Surface surface(const Image& image, cairo_format_t format = CAIRO_FORMAT_ARGB32) {
  auto* data = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(image.pixels.data()));
  return {cairo_image_surface_create_for_data(data, format, image.width, image.height, image.width * 4), cairo_surface_destroy};
}

void render(const std::string& svg, Image& image) {
  GError* error = nullptr;
  const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
  const auto onto = surface(image);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> pen(cairo_create(onto.get()), cairo_destroy);
  const RsvgRectangle whole{0, 0, static_cast<double>(image.width), static_cast<double>(image.height)};
  if (!handle || !rsvg_handle_render_document(handle.get(), pen.get(), &whole, &error)) {
    const std::string what = error ? error->message : "can't be drawn";
    g_clear_error(&error);
    throw std::runtime_error(what);
  }
  cairo_surface_flush(onto.get());
}

struct Box {
  int left, top, right, bottom;
};

Box painted(const Image& image) {
  Box box{image.width, image.height, 0, 0};
  for (int y = 0; y < image.height; ++y)
    for (int x = 0; x < image.width; ++x)
      if (image.at(x, y)) box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x + 1), y + 1};
  return box;
}

// Applies the effects only to the painted part and its surroundings, because they change nothing else.
void putFinished(Image& image, const Image& layer, const Effects& effects, int pixelsPerPoint) {
  const Box box = painted(layer);
  if (box.right <= box.left) return;
  const int room = static_cast<int>(std::ceil((effects.outline + effects.lip + effects.glow) * pixelsPerPoint)) + 2;
  const int left = std::max(0, box.left - room), top = std::max(0, box.top - room);
  Image part(std::min(layer.width, box.right + room) - left, std::min(layer.height, box.bottom + room) - top);
  put(part, layer, -left, -top);
  put(image, finished(std::move(part), effects, pixelsPerPoint), left, top);
}

}  // namespace

Image paint(const Drawing& drawing, int pixelsPerPoint) {
  Image image(static_cast<int>(std::ceil(drawing.width * pixelsPerPoint)), static_cast<int>(std::ceil(drawing.height * pixelsPerPoint)));
  for (const auto& layer : drawing.layers) {
    if (!layer.effects.any()) {
      render(layer.svg, image);
      continue;
    }
    Image own(image.width, image.height);
    render(layer.svg, own);
    putFinished(image, own, layer.effects, pixelsPerPoint);
  }
  return image;
}

Image half(const Image& image) {
  Image small((image.width + 1) / 2, (image.height + 1) / 2);
  for (int y = 0; y < small.height; ++y)
    for (int x = 0; x < small.width; ++x) {
      std::uint32_t sum[4] = {2, 2, 2, 2};
      for (int k = 0; k < 4; ++k) {
        const auto pixel = image.at(std::min(2 * x + k % 2, image.width - 1), std::min(2 * y + k / 2, image.height - 1));
        for (int c = 0; c < 4; ++c) sum[c] += pixel >> (8 * c) & 255;
      }
      for (int c = 0; c < 4; ++c) small.at(x, y) |= sum[c] / 4 << (8 * c);
    }
  return small;
}

void put(Image& onto, const Image& image, int left, int top) {
  for (int y = std::max(0, -top); y < std::min(image.height, onto.height - top); ++y)
    for (int x = std::max(0, -left); x < std::min(image.width, onto.width - left); ++x) {
      const auto over = image.at(x, y);
      auto& under = onto.at(x + left, y + top);
      const std::uint32_t rest = 255 - (over >> 24);
      std::uint32_t mixed = 0;
      for (int shift = 0; shift < 32; shift += 8)
        mixed |= std::min(255u, (over >> shift & 255) + ((under >> shift & 255) * rest + 127) / 255) << shift;
      under = mixed;
    }
}

std::string png(const Image& image, bool opaque) {
  std::string bytes;
  const auto write = [](void* to, const unsigned char* data, unsigned length) {
    static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), length);
    return CAIRO_STATUS_SUCCESS;
  };
  cairo_surface_write_to_png_stream(surface(image, opaque ? CAIRO_FORMAT_RGB24 : CAIRO_FORMAT_ARGB32).get(), write, &bytes);
  return bytes;
}

Image readPng(const std::string& bytes) {
  std::string_view rest = bytes;
  const auto read = [](void* from, unsigned char* data, unsigned length) {
    auto& left = *static_cast<std::string_view*>(from);
    if (left.size() < length) return CAIRO_STATUS_READ_ERROR;
    left.copy(reinterpret_cast<char*>(data), length);
    left.remove_prefix(length);
    return CAIRO_STATUS_SUCCESS;
  };
  const Surface loaded(cairo_image_surface_create_from_png_stream(read, &rest), cairo_surface_destroy);
  if (cairo_surface_status(loaded.get()) != CAIRO_STATUS_SUCCESS) throw std::runtime_error("no PNG picture");
  Image image(cairo_image_surface_get_width(loaded.get()), cairo_image_surface_get_height(loaded.get()));
  const auto* data = cairo_image_surface_get_data(loaded.get());
  const auto stride = cairo_image_surface_get_stride(loaded.get());
  const std::uint32_t solid = cairo_image_surface_get_format(loaded.get()) == CAIRO_FORMAT_RGB24 ? 0xFF000000u : 0;
  for (int y = 0; y < image.height; ++y)
    for (int x = 0; x < image.width; ++x)
      image.at(x, y) = reinterpret_cast<const std::uint32_t*>(data + static_cast<size_t>(y) * stride)[x] | solid;
  return image;
}

void useFonts(const std::string& folder) {
  FcConfig* config = FcConfigCreate();
  for (const auto& font : std::filesystem::directory_iterator(folder))
    FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(font.path().c_str()));
  FcConfigSetCurrent(config);
  FcConfigDestroy(config);
}
