#pragma once

#include "Sprite.h"

namespace engine {

// A picture that is drawn by the program. It keeps its content until `clear`.
class Canvas : public Sprite {
 public:
  Canvas(int w, int h);
  void clear();
  void draw(Node& tree);                 // at once; the tree needs no page, and its position counts from the canvas's lower left
  bool saveJpeg(std::string_view name);  // into the save folder

 protected:
  using Sprite::draw;

 private:
  std::shared_ptr<class TargetTexture> target_{};
};

}  // namespace engine
