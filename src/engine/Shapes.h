// Rectangles, discs and lines in plain colours.
#pragma once

#include <vector>

#include "Node.h"

namespace engine {

class Shapes : public Node {
 public:
  void clear();
  void rect(Rect r, Color c);
  void outline(Rect r, float line, Color c);
  void disc(Vec2 p, float r, Color c);
  void segment(Vec2 a, Vec2 b, float r, Color c);  // round ends

 protected:
  void draw(Renderer& r) override;

 private:
  struct Corner {
    Vec2 at, out;  // drawn half a pixel of the screen from `at`, in the direction `out`
    Color color;
  };
  void polygon(const std::vector<Corner>& edge);
  void rim(const std::vector<Corner>& outer);
  void triangle(size_t a, size_t b, size_t c);
  std::vector<Corner> corners_{};
  std::vector<uint16_t> index_{};
};

}  // namespace engine
