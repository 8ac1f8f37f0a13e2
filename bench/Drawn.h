#pragma once

#include "engine/draw/Screen.h"
#include "engine/loop/Loop.h"

// Draws a frame as the desktop program does after each step, but shows it in no window.
inline void drawFrame() {
  if (!engine::Screen::canDraw()) return;
  engine::Loop::get().draw(engine::Screen::begin());
  engine::Screen::end();
  engine::Screen::finish();
}
