#pragma once

#include "Node.h"

namespace engine {

// The running page, the one that replaces it, and what lies above them all.
class Pages {
 public:
  static Pages& get();
  void open(Vec2 size);
  void close();
  void show(Ref<Node> page, float fade);
  void step(float dt);  // the change that was asked for, or the fade that runs
  void draw(Renderer& r);
  Node* page() const { return next_ ? next_.get() : running_.get(); }
  Node* overlay() const { return overlay_.get(); }

 private:
  void change();
  void leave();
  void arrive();
  void takePicture();

  Vec2 size_{};
  Ref<Node> running_{}, next_{}, overlay_{}, picture_{};
  float fade_ = 0, left_ = 0;
  bool fading_ = false, fresh_ = false;
  bool seen_ = false;  // the running page has been drawn
};

}  // namespace engine
