#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Texture.h"

// Textures as the layer itself makes them; nobody outside it includes this.
namespace engine {

class GlTexture : public Texture {
 public:
  GlTexture(int w, int h, float pixelsPerUnit = 1) : w_(w), h_(h), scale_(pixelsPerUnit) {}
  GlTexture(const GlTexture&) = delete;
  GlTexture& operator=(const GlTexture&) = delete;
  ~GlTexture() override;
  Vec2 size() const override { return pixelSize() / scale_; }
  Vec2 pixelSize() const override { return {float(w_), float(h_)}; }
  void smooth(bool on) override;
  unsigned handle() override;
  virtual bool opaque() { return false; }  // everywhere

 protected:
  virtual void fill() = 0;  // puts on the chip what is not there yet; the texture is bound
  void upload(int firstRow, int rows, const uint8_t* premultiplied);

 private:
  int w_, h_;
  float scale_;
  unsigned id_ = 0;
  bool smooth_ = true, sampled_ = false;
};

// A texture that the program writes piece by piece, at any time, transparent at first. It needs no
// graphics context until it is drawn. Rows count from the top and follow one another without a gap.
class SheetTexture : public GlTexture {
 public:
  SheetTexture(int w, int h);
  void write(int x, int y, int w, int h, const uint8_t* rgba);        // not premultiplied
  void writeAlpha(int x, int y, int w, int h, const uint8_t* alpha);  // white, so that it takes any colour

 private:
  void fill() override;
  uint8_t* touch(int x, int y, int w, int h);
  std::vector<uint8_t> pixels_;
  int dirtyFrom_ = 0, dirtyTo_ = 0;
};

}  // namespace engine
