#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/Texture.h"

// The engine's own kinds of textures. Nobody outside the engine includes this.
namespace engine {

bool choosePixelOrder();  // call it once there is a context; false: the chip can't draw into textures

// A picture is decoded on a thread as soon as it is asked for, not only when it is drawn. Off in tests, which draw little.
void decodeAhead(bool on);

class GlTexture : public Texture {
 public:
  GlTexture(int w, int h, Vec2 units) : w_(w), h_(h), units_(units) {}
  GlTexture(const GlTexture&) = delete;
  GlTexture& operator=(const GlTexture&) = delete;
  ~GlTexture() override;
  Vec2 size() const override { return units_; }
  Vec2 pixelSize() const override { return {float(w_), float(h_)}; }
  void smooth(bool on) override;
  unsigned handle() override;
  virtual bool opaque() { return false; }  // nothing shines through anywhere
  // The texture to draw where `crowd` of this one's pixels fall on one of the target's.
  virtual GlTexture& suiting(float /*crowd*/) { return *this; }

 protected:
  struct Patch {
    int x, y, w, h;
    std::vector<uint8_t> rgba;  // premultiplied
  };
  virtual void fill(bool fresh) = 0;       // puts on the chip what is not there yet; the texture is bound
  void create(std::vector<uint8_t> rgba);  // premultiplied
  void createBlank();
  void replace(Patch p);

 private:
  int w_, h_;
  Vec2 units_;
  unsigned id_ = 0;
  bool smooth_ = true, sampled_ = false;
};

// A texture whose pixels never change. Drawn very small, its edges would turn jagged, because some pixels would be passed over. Then a copy
// with half the sides takes its place, and so on downwards.
class StillTexture : public GlTexture {
 public:
  using GlTexture::GlTexture;
  GlTexture& suiting(float crowd) override;

 private:
  std::unique_ptr<GlTexture> half_{};  // once it was needed
};

// A texture that the program writes piece by piece, at any time, transparent at first. It needs no
// graphics context until it is drawn. Rows count from the top and follow one another without a gap.
class SheetTexture : public GlTexture {
 public:
  SheetTexture(int w, int h);
  void write(int x, int y, int w, int h, const uint8_t* rgba);        // not premultiplied
  void writeAlpha(int x, int y, int w, int h, const uint8_t* alpha);  // white, so that it takes any colour

 private:
  void fill(bool fresh) override;
  template <class F>
  void each(int x, int y, int w, int h, F write);
  std::vector<Patch> waiting_{};  // for the chip
};

// A texture that is drawn into; blank at first.
class TargetTexture : public GlTexture {
 public:
  explicit TargetTexture(Vec2 units);  // one pixel a unit, fewer where that would be too large

 private:
  TargetTexture(Vec2 units, float sharpness);
  void fill(bool fresh) override;
};

}  // namespace engine
