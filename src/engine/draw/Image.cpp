#include "Image.h"

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <memory>

#include "Colors.h"

namespace engine {
namespace {

struct Close {
  void operator()(FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<FILE, Close>;

enum class Wanted { Size, Pixels };

bool fits(unsigned w, unsigned h) { return w <= largestPicture && h <= largestPicture; }

void makeRoom(Image& image) { image.rgba.resize(size_t(image.w) * size_t(image.h) * 4); }

Image readPng(FILE* file, Wanted wanted) {
  Image image;
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  if (png_image_begin_read_from_stdio(&png, file) && fits(png.width, png.height)) {
    png.format = PNG_FORMAT_RGBA;
    image.w = int(png.width);
    image.h = int(png.height);
    if (wanted == Wanted::Pixels) makeRoom(image);
    if (wanted == Wanted::Pixels && !png_image_finish_read(&png, nullptr, image.rgba.data(), 0, nullptr)) image = {};
  }
  png_image_free(&png);
  return image;
}

// libjpeg must not go on after an error. So its handler jumps out of `steps`, which must not own anything.
class JpegErrors {
 public:
  JpegErrors() {
    jpeg_std_error(&how_);
    how_.error_exit = [](j_common_ptr jpeg) { std::longjmp(reinterpret_cast<JpegErrors*>(jpeg->err)->start_, 1); };
    // Fails if the picture breaks off. To libjpeg that is only a warning, and it leaves the rest grey.
    how_.emit_message = [](j_common_ptr jpeg, int) {
      if (jpeg->err->msg_code == JWRN_HIT_MARKER) jpeg->err->error_exit(jpeg);
    };
  }
  jpeg_error_mgr* handler() { return &how_; }
  template <class Steps>
  bool without(const Steps& steps) {
    if (setjmp(start_)) return false;
    steps();
    return true;
  }

 private:
  jpeg_error_mgr how_;  // first, since this is what libjpeg hands back
  std::jmp_buf start_;
};

// A progressive JPEG has some ten scans. A small file with thousands of them would take minutes.
void giveUpAfterManyScans(j_common_ptr jpeg) {
  constexpr int mostScans = 100;
  if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > mostScans) jpeg->err->error_exit(jpeg);
}

Image readJpeg(FILE* file, Wanted wanted) {
  Image image;
  jpeg_progress_mgr progress{};
  progress.progress_monitor = giveUpAfterManyScans;
  JpegErrors errors;
  jpeg_decompress_struct jpeg{};
  jpeg.err = errors.handler();
  const bool whole = errors.without([&] {
    jpeg_create_decompress(&jpeg);
    jpeg.progress = &progress;
    jpeg_stdio_src(&jpeg, file);
    jpeg_read_header(&jpeg, true);
    if (!fits(jpeg.image_width, jpeg.image_height)) return;
    image.w = int(jpeg.image_width);
    image.h = int(jpeg.image_height);
    if (wanted == Wanted::Size) return;
    makeRoom(image);
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
      JSAMPROW row = &image.rgba[size_t(jpeg.output_scanline) * size_t(image.w) * 4];
      jpeg_read_scanlines(&jpeg, &row, 1);
    }
  });
  jpeg_destroy_decompress(&jpeg);
  return whole ? image : Image{};
}

// Size and pixels come from the same decoder, so that no file can tell of two sizes.
Image read(const File& file, Wanted wanted) {
  const int first = file ? std::ungetc(std::getc(file.get()), file.get()) : EOF;
  return first == 0x89 ? readPng(file.get(), wanted) : first == 0xff ? readJpeg(file.get(), wanted) : Image{};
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

Image decode(const File& file) {
  Image image = read(file, Wanted::Pixels);
  image.opaque = premultiply(image.rgba);
  return image;
}

}  // namespace

std::optional<PictureSize> pictureSize(const std::string& path) {
  const Image image = read(File(std::fopen(path.c_str(), "rb")), Wanted::Size);
  return image.w ? std::optional(PictureSize{image.w, image.h}) : std::nullopt;
}

Image readPicture(const std::string& path) { return decode(File(std::fopen(path.c_str(), "rb"))); }

Image decodePicture(std::string_view bytes) { return decode(File(fmemopen(const_cast<char*>(bytes.data()), bytes.size(), "rb"))); }

std::string encodePng(const Image& image) {
  auto rgba = image.rgba;
  for (size_t i = 0; i < rgba.size(); i += 4)
    if (int a = rgba[i + 3]; a && a < 255)
      for (size_t c = i; c < i + 3; ++c) rgba[c] = uint8_t(std::min(255, (rgba[c] * 255 + a / 2) / a));
  png_image png{};
  png.version = PNG_IMAGE_VERSION;
  png.width = unsigned(image.w);
  png.height = unsigned(image.h);
  png.format = PNG_FORMAT_RGBA;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
  std::string file(size, '\0');
  const bool written = png_image_write_to_memory(&png, file.data(), &size, false, rgba.data(), 0, nullptr);
  file.resize(written ? size : 0);
  return file;
}

std::string encodeJpeg(const Image& image) {
  unsigned char* bytes = nullptr;
  unsigned long size = 0;
  JpegErrors errors;
  jpeg_compress_struct jpeg{};
  jpeg.err = errors.handler();
  const bool written = errors.without([&] {
    jpeg_create_compress(&jpeg);
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = unsigned(image.w);
    jpeg.image_height = unsigned(image.h);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, 90, true);
    jpeg_start_compress(&jpeg, true);
    while (jpeg.next_scanline < jpeg.image_height) {
      auto* row = const_cast<uint8_t*>(&image.rgba[size_t(jpeg.next_scanline) * size_t(image.w) * 4]);
      jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
  });
  jpeg_destroy_compress(&jpeg);
  std::string file(reinterpret_cast<const char*>(bytes), written ? size : 0);
  std::free(bytes);
  return file;
}

}  // namespace engine
