#pragma once

#include <array>
#include <optional>
#include <vector>

#include "GlTexture.h"
#include "Image.h"
#include "Renderer.h"
#include "engine/Shader.h"

namespace engine {

// Draws into one texture, or into the window. Several may take turns within a frame.
class GlRenderer : public Renderer {
 public:
  explicit GlRenderer(TargetTexture& target);
  explicit GlRenderer(Vec2 window);
  GlRenderer(const GlRenderer&) = delete;
  GlRenderer& operator=(const GlRenderer&) = delete;
  ~GlRenderer() override;  // sends what is left to the chip

  void quad(const Node& n, Rect content, Rect uv, const Paint& p) override;
  void triangles(const std::vector<Vertex>& v, const std::vector<uint16_t>& index, const Paint& p) override;
  bool sees(const Transform& world, Rect own) const override;
  void clip(Rect screen) override;
  void clip(const Sprite& shape, float alphaAbove, const Node* space) override;
  void unclip() override;

  void clear(Color c);
  void copy(Texture& picture, Rect to);
  void flush();
  Image image();
  int drawCalls = 0, quads = 0;

 private:
  using Corners = std::array<Vertex, 4>;  // bottom left, bottom right, top right, top left
  struct Opening {                        // what the clips leave open
    float left, bottom, right, top;
    int level = 0;  // of the stencil
    bool operator==(const Opening&) const = default;
  };
  struct Shape {
    Corners corners;
    Texture* texture;
  };
  struct Clipped {
    Opening open;
    std::optional<Shape> shape{};  // marked in the stencil until `unclip`
  };
  struct Batch {  // what all its triangles have in common
    Texture* texture = nullptr;
    Blend blend = Blend::Normal;
    const Sprite* effect = nullptr;
    Opening open{};
    bool operator==(const Batch&) const = default;
  };

  Corners corners(const Transform& t, Rect own, Rect uv, Color c) const;
  float crowd(const Corners& c, Vec2 picture) const;
  static Opening around(const Vertex* v, size_t count);
  bool inSight(const Vertex* v, size_t count) const;
  void append(const Vertex* v, size_t count, const uint16_t* index, size_t indices, const Paint& p);
  Opening narrowed(const Opening& to) const;
  void mark(const Shape& shape, bool enter, float alphaAbove);
  void attachStencil(bool on);
  void bind(const Opening& open);
  void blend(Blend b);
  Shader& simplestShader() const;
  void draw(Shader& shader, const ShaderValues& own, Rect region);

  Vec2 units_, pixels_;
  bool fromBelow_;  // the window counts its rows from below, textures from above
  unsigned frame_ = 0, stencil_ = 0;
  bool stencilAttached_ = false;
  std::vector<Clipped> clips_{};
  Batch batch_{};
  bool translucent_ = false, tinted_ = false;  // whether any corner of the batch is
  std::vector<Vertex> vertices_{};
  std::vector<uint16_t> index_{};
};

}  // namespace engine
