#include "GlTexture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

#include "Colors.h"
#include "GlRenderer.h"
#include "Image.h"

namespace engine {
namespace {

GLenum chipOrder = GL_RGBA;

// Whether the chip can draw into textures of this order, and copy from one to another.
bool drawsInto(GLenum order) {
  unsigned textures[2]{}, frame = 0;
  glGenTextures(2, textures);
  for (unsigned texture : textures) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, int(order), 16, 16, 0, order, GL_UNSIGNED_BYTE, nullptr);
  }
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, textures[0], 0);
  const bool complete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
  glGetError();  // clears earlier errors
  if (complete) glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, 16, 16);
  const bool copied = !glGetError();
  glDeleteFramebuffers(1, &frame);
  glDeleteTextures(2, textures);
  return complete && copied;
}

std::vector<uint8_t> inChipOrder(std::vector<uint8_t> rgba) {
  if (chipOrder == GL_RGBA) return rgba;
  for (uint8_t *p = rgba.data(), *end = p + rgba.size(); p != end; p += 4) std::swap(p[0], p[2]);
  return rgba;
}

class HalfTexture : public StillTexture {
 public:
  explicit HalfTexture(GlTexture& whole)
      : StillTexture(int(whole.pixelSize().x + 1) / 2, int(whole.pixelSize().y + 1) / 2, whole.size()), opaque_(whole.opaque()) {
    TargetTexture drawn(pixelSize());
    GlRenderer renderer(drawn);
    renderer.copy(whole, {0, 0, pixelSize().x, pixelSize().y});
    renderer.flush();
    handle();
    // Copy, because a software renderer waits in every frame for a texture that was itself drawn into.
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, int(pixelSize().x), int(pixelSize().y));
  }
  bool opaque() override { return opaque_; }

 private:
  void fill(bool fresh) override {
    if (fresh) createBlank();
  }
  bool opaque_;
};

}  // namespace

// Blue first where the chip takes it: a software renderer draws three times as fast in the window's own order.
bool choosePixelOrder() {
  const bool blueKnown = std::strstr(reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS)), "GL_EXT_texture_format_BGRA8888");
  chipOrder = blueKnown && drawsInto(GL_BGRA_EXT) ? GL_BGRA_EXT : GL_RGBA;
  return chipOrder == GL_BGRA_EXT || drawsInto(GL_RGBA);
}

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
  glTexImage2D(GL_TEXTURE_2D, 0, int(chipOrder), w_, h_, 0, chipOrder, GL_UNSIGNED_BYTE, inChipOrder(std::move(rgba)).data());
}

// Clears it in strips, because memory for a second copy of the whole would take long to get from the system.
void GlTexture::createBlank() {
  constexpr int strip = 16;
  glTexImage2D(GL_TEXTURE_2D, 0, int(chipOrder), w_, h_, 0, chipOrder, GL_UNSIGNED_BYTE, nullptr);
  const std::vector<uint8_t> nothing(size_t(w_) * strip * 4);
  for (int y = 0; y < h_; y += strip)
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, w_, std::min(strip, h_ - y), chipOrder, GL_UNSIGNED_BYTE, nothing.data());
}

void GlTexture::replace(Patch p) {
  glTexSubImage2D(GL_TEXTURE_2D, 0, p.x, p.y, p.w, p.h, chipOrder, GL_UNSIGNED_BYTE, inChipOrder(std::move(p.rgba)).data());
}

GlTexture& StillTexture::suiting(float crowd) {
  constexpr float most = 2.05f, smallest = 32;  // up to 2, the chip's smoothing uses every pixel
  if (!(crowd > most) || std::max(pixelSize().x, pixelSize().y) <= smallest) return *this;
  if (!half_) half_ = std::make_unique<HalfTexture>(*this);
  return half_->suiting(crowd / 2);
}

SheetTexture::SheetTexture(int w, int h) : GlTexture(w, h, {float(w), float(h)}) {}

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
  std::vector<uint8_t> rgba(size_t(w) * size_t(h) * 4);
  for (size_t i = 0; i < rgba.size(); i += 4) write(&rgba[i]);
  waiting_.push_back({x, y, w, h, std::move(rgba)});
}

void SheetTexture::fill(bool fresh) {
  if (fresh) createBlank();
  for (Patch& patch : std::exchange(waiting_, {})) replace(std::move(patch));
}

TargetTexture::TargetTexture(Vec2 units) : TargetTexture(units, std::min(1.f, largestPicture / std::max(units.x, units.y))) {}

TargetTexture::TargetTexture(Vec2 units, float sharpness)
    : GlTexture(int(std::ceil(units.x * sharpness)), int(std::ceil(units.y * sharpness)), units) {}

void TargetTexture::fill(bool fresh) {
  if (fresh) createBlank();
}

}  // namespace engine
