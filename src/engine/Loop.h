#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "App.h"
#include "Renderer.h"

struct SDL_Window;

// What the parts of the layer need of one another; nobody outside it includes this.
namespace engine {

// The life of the program, driven by the desktop window or by a test.
class Loop {
 public:
  static Loop& get();
  bool start(App& app, Vec2 size);  // page, overlay and frame size; then onStart, whose answer it gives
  void frame(float dt);             // everything but the drawing, in the order that the game relies on
  void draw(Renderer& r);           // page, overlay, and the fading picture of the page before
  void background();
  void foreground();
  bool inBackground() const;
  void end();                       // lets go of every node and pending call
  int fps() const { return fps_; }  // at most

 private:
  friend class Node;
  friend Vec2 frame();
  friend void setFps(int fps);
  void update(Node& n, bool on);
  void stepUpdates(float dt);

  App* app_ = nullptr;
  Vec2 size_{};
  int fps_ = 60;
  bool background_ = false, gaps_ = false;
  std::vector<Node*> updating_{};  // in the order switched on; null = switched off
};

// Input in order of arrival; handled in the next frame.
void touchBegan(int id, Vec2 at);
void touchMoved(int id, Vec2 at);
void touchEnded(int id);
void touchesCancelled();
void keyChanged(int code, bool down);
void wheelTurned(float amount, Vec2 at);
void tilted(float x, float y, float z);
void textTyped(std::string_view utf8);
bool keyboardAttached();

void freeReleased();  // what nobody holds any more

// Each file's share of a frame.
void beginFrame(float dt);                     // Clock.cpp; comes first, so that what starts in this frame counts from here
uint32_t frameNumber();                        // of the frame begun last
void fireTimers();                             // Clock.cpp
void stepActions(float dt);                    // ActionRunner.cpp
void dropActions(Node& n);                     // of this node alone
void stepSound();                              // Audio.cpp: sounds that ended
inline constexpr double frameRounding = 1e-4;  // sums of frame times fall a hair short of round numbers
void dropTimers();                             // all of them, when the program ends

// Tests drive the clocks; the desktop leaves them to the system.
void testClock(double epoch);  // from now on time stands still
void passTime(double s);

// Nor do they use a sound device or the network.
void testSound();  // a sound lasts as long as it is, in test time
const std::vector<std::string>& soundsPlayed();
void testWeb(std::function<struct HttpReply(const std::string& url)> answer);

// Whether the node is in the running page or the overlay: others sleep.
bool awake(const Node& n);

// Draws a tree as it stands; Canvas and Loop use it. Clips are opened and closed on the way.
void paintTree(Node& root, Renderer& r);

// The window, or a hidden surface of the same size.
class Screen {
 public:
  static void open(Vec2 size, SDL_Window* window = nullptr);  // null: hidden
  static bool isOpen();
  static void blind();  // for tests without pictures: canvases stay blank
  static bool isBlind();
  static Renderer& begin();     // clears to black
  static void end();            // sends what is left to the chip
  static std::string pixels();  // RGBA, top row first
  static bool savePng(const std::string& path);
  struct Stats {
    int drawCalls = 0, quads = 0;
  };
  static Stats stats();  // of the last frame
};

// Where things lie.
std::string launchOption(std::string_view name);  // what a switch of the desktop program said; "" = nothing
void launchOption(std::string name, std::string value);
void saveFolder(std::string folder);  // Files.cpp
void closeStore();                    // flushed, to be opened anew

}  // namespace engine
