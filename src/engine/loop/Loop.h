#pragma once

#include <vector>

#include "engine/App.h"

namespace engine {

class Renderer;

// The life of the program, driven by the desktop window or by a test.
class Loop {
 public:
  static Loop& get();
  bool start(App& app, Vec2 size);  // creates page and overlay, calls onStart and returns its answer
  void frame(float dt);             // everything but the drawing, in the order that the game relies on
  void draw(Renderer& r);           // page, overlay, and the fading picture of the page before
  void background();
  void foreground();
  bool inBackground() const { return background_; }
  void quit();
  void end();  // closes all pages and drops all pending calls
  Vec2 size() const { return size_; }
  int fps() const { return fps_; }  // at most
  void fps(int most);

 private:
  friend class Node;
  void update(Node& n, bool on);
  void stepUpdates(float dt);
  void freeReleased();

  App* app_ = nullptr;
  Vec2 size_{};
  int fps_ = 60;
  bool background_ = false, gaps_ = false;
  std::vector<Node*> updating_{};  // in the order switched on; null = switched off
};

}  // namespace engine
