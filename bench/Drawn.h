#pragma once

#include "engine/draw/Screen.h"
#include "engine/loop/Loop.h"

// What the desktop program does after each step, but for showing it in a window.
inline void drawFrame() {
  if (!engine::Screen::canDraw()) return;
  engine::Loop::get().draw(engine::Screen::begin());
  engine::Screen::end();
  engine::Screen::finish();
}
