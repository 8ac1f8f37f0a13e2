// Nodes that show a picture or a plain colour.
#pragma once

#include <string_view>

#include "Node.h"
#include "Shader.h"
#include "Texture.h"
#include "engine/draw/Renderer.h"

namespace engine {

class Sprite : public Node {
 public:
  Sprite();
  explicit Sprite(Art art);
  Sprite(Art art, Rect region);
  void picture(Art art);                           // shown whole unless it names a region
  void region(Rect r);                             // {} = all of it
  TextureRef picture() const { return texture_; }  // null = draws nothing
  void flip(bool x, bool y = false);               // within its box, whatever the anchor
  void blend(Blend b) { blend_ = b; }
  void shader(ShaderRef s);  // null = plain again
  void uniform(std::string_view name, float v);
  void uniform(std::string_view name, const float (&v)[4]);

 protected:
  void draw(Renderer& r) override;

 private:
  friend class GlRenderer;
  Rect part() const;       // of the texture, from its top left, 0 to 1
  Rect shownPart() const;  // mirrored as it is drawn
  TextureRef texture_{};
  Rect region_{};
  bool flipX_ = false, flipY_ = false;
  Blend blend_ = Blend::Normal;
  ShaderRef shader_{};
  ShaderValues values_{};
};

class Box : public Node {  // its colour is its tint, the alpha its opacity
 public:
  Box(Color c, Vec2 size);
  void blend(Blend b) { blend_ = b; }

 protected:
  void draw(Renderer& r) override;

 private:
  Blend blend_ = Blend::Normal;
};

}  // namespace engine
