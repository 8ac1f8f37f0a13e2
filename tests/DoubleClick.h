#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/Testing.h"

// Clicks twice, the second time as soon as the first click has made `what` true. For the game hardly any time passes in between.
inline void doubleClick(engine::TestApp& t, engine::Vec2 at, const std::function<bool()>& what) {
  auto click = [&] {
    t.press(at);
    t.step(3);
    t.release();
    t.step(3);
  };
  click();
  for (int i = 0; i < 10'000 && !what(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    t.step(1, 1e-5f);
  }
  click();
}
