#pragma once

#include <string>

#include "Image.h"
#include "Renderer.h"

namespace engine {

// The window, or a hidden surface of the same size.
class Screen {
 public:
  static constexpr const char* title = "Online Brisko";
  static void useWindow();  // call it before `open`
  static void open(Vec2 size);
  static void blind(bool on);  // for tests without pictures: canvases stay blank
  static bool canDraw();       // opens it if need be; false: blind
  static Renderer& begin();    // clears to black
  static void end();           // sends what is left to the chip
  static void finish();        // waits until the chip has drawn it
  static Image image();        // of the last frame
  static Vec2 windowSize();
  static Vec2 fromWindow(Vec2 pixel);  // from a pixel of the window, counted from its upper left, to a place in the frame
  static bool savePng(const std::string& path);
  struct Stats {
    int drawCalls = 0, quads = 0;
  };
  static Stats stats();  // of the last frame
};

// Draws a tree as it stands. Clips are opened and closed on the way.
void paintTree(Node& root, Renderer& r);

}  // namespace engine
