#include "GlTexture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "Colors.h"
#include "Image.h"

namespace engine {
namespace {

// Blue first where the chip takes it: a software renderer draws three times as fast in the window's own order.
GLenum chipOrder() {
  static const bool blueFirst = std::strstr(reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS)), "GL_EXT_texture_format_BGRA8888");
  return blueFirst ? GL_BGRA_EXT : GL_RGBA;
}

std::vector<uint8_t> inChipOrder(std::vector<uint8_t> rgba) {
  if (chipOrder() == GL_RGBA) return rgba;
  for (uint8_t *p = rgba.data(), *end = p + rgba.size(); p != end; p += 4) std::swap(p[0], p[2]);
  return rgba;
}

}  // namespace

GlTexture::~GlTexture() {
  if (id_) glDeleteTextures(1, &id_);
}

void GlTexture::smooth(bool on) {
  sampled_ = sampled_ && smooth_ == on;
  smooth_ = on;
}

unsigned GlTexture::handle() {
  bool fresh = !id_;
  if (fresh) glGenTextures(1, &id_);
  glBindTexture(GL_TEXTURE_2D, id_);
  if (fresh) {
    // Other kinds of wrapping need sides that are powers of two.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  }
  if (!sampled_) {
    int how = smooth_ ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, how);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, how);
    sampled_ = true;
  }
  fill(fresh);
  return id_;
}

void GlTexture::create(std::vector<uint8_t> rgba) {
  glTexImage2D(GL_TEXTURE_2D, 0, int(chipOrder()), w_, h_, 0, chipOrder(), GL_UNSIGNED_BYTE, inChipOrder(std::move(rgba)).data());
}

void GlTexture::replaceRows(int first, std::vector<uint8_t> rgba) {
  const int rows = int(rgba.size() / 4) / w_;
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, first, w_, rows, chipOrder(), GL_UNSIGNED_BYTE, inChipOrder(std::move(rgba)).data());
}

SheetTexture::SheetTexture(int w, int h) : GlTexture(w, h, {float(w), float(h)}), pixels_(size_t(w) * size_t(h) * 4) {}

void SheetTexture::write(int x, int y, int w, int h, const uint8_t* rgba) {
  each(x, y, w, h, [&rgba](uint8_t* to) {
    for (int c = 0; c < 3; ++c) to[c] = shade(rgba[c], rgba[3]);
    to[3] = rgba[3];
    rgba += 4;
  });
}

void SheetTexture::writeAlpha(int x, int y, int w, int h, const uint8_t* alpha) {
  each(x, y, w, h, [&alpha](uint8_t* to) { std::fill_n(to, 4, *alpha++); });
}

template <class F>
void SheetTexture::each(int x, int y, int w, int h, F write) {
  int width = int(pixelSize().x);
  for (int row = y; row < y + h; ++row)
    for (int column = x; column < x + w; ++column) write(&pixels_[size_t(row * width + column) * 4]);
  dirtyFrom_ = std::min(dirtyFrom_, y);
  dirtyTo_ = std::max(dirtyTo_, y + h);
}

void SheetTexture::fill(bool fresh) {
  auto row = [this](int y) { return pixels_.begin() + y * int(pixelSize().x) * 4; };
  if (fresh)
    create(pixels_);
  else if (dirtyFrom_ < dirtyTo_)
    replaceRows(dirtyFrom_, {row(dirtyFrom_), row(dirtyTo_)});
  dirtyFrom_ = int(pixelSize().y);
  dirtyTo_ = 0;
}

TargetTexture::TargetTexture(Vec2 units) : TargetTexture(units, std::min(1.f, largestPicture / std::max(units.x, units.y))) {}

TargetTexture::TargetTexture(Vec2 units, float sharpness)
    : GlTexture(int(std::ceil(units.x * sharpness)), int(std::ceil(units.y * sharpness)), units) {}

void TargetTexture::fill(bool fresh) {
  if (fresh) create(std::vector<uint8_t>(size_t(pixelSize().x * pixelSize().y) * 4));
}

}  // namespace engine
