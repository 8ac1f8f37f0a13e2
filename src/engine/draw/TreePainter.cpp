#include "Screen.h"
#include "engine/Clip.h"

namespace engine {

// Walks a tree in drawing order and passes over what cannot be seen.
class TreePainter {
 public:
  explicit TreePainter(Renderer& r) : renderer_(r) {}

  void paintAlone(Node& root) {  // as if it had no parent
    Node* parent = std::exchange(root.parent_, nullptr);
    paint(root);
    root.parent_ = parent;
  }

 private:
  void paint(Node& n) {
    if (!n.visible_) return;
    n.refresh();
    const Clip* clip = n.asClip();
    if (!clip) return paintAll(n);
    if (!renderer_.sees(n.world_, clip->shape().box())) return;
    clip->begin(renderer_);
    paintAll(n);
    clip->end(renderer_);
  }

  void paintAll(Node& n) {
    const auto& list = n.children();
    size_t i = 0;
    for (; i < list.size() && list[i]->z_ < 0; ++i) paint(*list[i]);
    n.draw(renderer_);
    for (; i < list.size(); ++i) paint(*list[i]);
  }

  Renderer& renderer_;
};

void paintTree(Node& root, Renderer& r) { TreePainter(r).paintAlone(root); }

}  // namespace engine
