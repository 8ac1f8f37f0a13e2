// The program as the engine runs it: its life, its frame and its pages.
#pragma once

#include <functional>
#include <string>

#include "Node.h"

namespace engine {

struct App {
  virtual ~App() = default;
  virtual bool onStart() = 0;
  virtual void onBackground() {}
  virtual void onForeground() {}
  virtual void onQuit() {}  // the last call, however the program ends: a chance to say goodbye to servers
  virtual std::string alreadyRunning() const { return "It is running already."; }  // for whoever starts it a second time
};

Vec2 frame();  // one unit is one pixel of it, origin bottom left
void setFps(int fps);
void showPage(Ref<Node> page, float fade = 0);
Node* page();
Node* overlay();                           // above all pages, never leaves
void post(std::function<void()> fn);       // from any thread; runs on the main thread in the next frame
void quit(int status);                     // flushes the store and ends the process at once
int run(App& app, int argc, char** argv);  // the whole desktop program

}  // namespace engine
