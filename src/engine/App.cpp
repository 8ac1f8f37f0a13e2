#include "App.h"

#include <cstdio>
#include <cstdlib>

#include "Pages.h"
#include "Store.h"
#include "engine/loop/Loop.h"

namespace engine {

Vec2 frame() {
  const Vec2 size = Loop::get().size();
  if (size.x > 0) return size;
  std::fputs("The frame size was asked for before the program runs\n", stderr);
  std::abort();
}

void setFps(int fps) { Loop::get().fps(fps); }

void showPage(Ref<Node> page, float fade) { Pages::get().show(std::move(page), fade); }
Node* page() { return Pages::get().page(); }
Node* overlay() { return Pages::get().overlay(); }

void quit(int status) {
  Loop::get().quit();
  store().flush();
  std::fflush(nullptr);
  std::_Exit(status);
}

}  // namespace engine
