#include "Canvas.h"

#include "Files.h"
#include "engine/draw/GlRenderer.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"

namespace engine {

Canvas::Canvas(int w, int h) {
  if (w < 1 || h < 1) return;
  target_ = std::make_shared<TargetTexture>(Vec2{float(w), float(h)});
  picture(TextureRef(target_));
}

void Canvas::clear() {
  if (target_ && Screen::canDraw()) GlRenderer(*target_).clear({0, 0, 0, 0});
}

void Canvas::draw(Node& tree) {
  if (!target_ || !Screen::canDraw()) return;
  GlRenderer renderer(*target_);
  paintTree(tree, renderer);
}

bool Canvas::saveJpeg(std::string_view name) {
  if (!target_ || !Screen::canDraw()) return false;
  GlRenderer renderer(*target_);
  const std::string file = encodeJpeg(renderer.image());
  return !file.empty() && writeFile(name, file);
}

}  // namespace engine
