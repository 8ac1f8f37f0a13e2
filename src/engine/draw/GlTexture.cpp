#include "GlTexture.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>

#include "Colors.h"
#include "Image.h"

namespace engine {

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

void GlTexture::create(const uint8_t* premultiplied) {
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, w_, h_, 0, GL_RGBA, GL_UNSIGNED_BYTE, premultiplied);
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
  int width = int(pixelSize().x);
  if (fresh)
    create(pixels_.data());
  else if (dirtyFrom_ < dirtyTo_)
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, dirtyFrom_, width, dirtyTo_ - dirtyFrom_, GL_RGBA, GL_UNSIGNED_BYTE,
                    &pixels_[size_t(dirtyFrom_ * width) * 4]);
  dirtyFrom_ = int(pixelSize().y);
  dirtyTo_ = 0;
}

TargetTexture::TargetTexture(Vec2 units, Ground ground)
    : TargetTexture(units, std::min(1.f, largestPicture / std::max(units.x, units.y)), ground) {}

TargetTexture::TargetTexture(Vec2 units, float sharpness, Ground ground)
    : GlTexture(int(std::ceil(units.x * sharpness)), int(std::ceil(units.y * sharpness)), units), ground_(ground) {}

void TargetTexture::fill(bool fresh) {
  if (!fresh) return;
  const Vec2 size = pixelSize();
  if (ground_ == Clear)
    create(std::vector<uint8_t>(size_t(size.x * size.y) * 4).data());
  else
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, int(size.x), int(size.y), 0, GL_RGB, GL_UNSIGNED_BYTE, nullptr);
}

}  // namespace engine
