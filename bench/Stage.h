#pragma once

#include <benchmark/benchmark.h>

#include "engine/Files.h"
#include "engine/Testing.h"
#include "engine/draw/Renderer.h"
#include "engine/loop/Loop.h"
#include "engine/loop/RawInput.h"

using namespace engine;

// Takes the place of the graphics chip: looks at every corner as the real one does, and drops it.
struct NoChip : Renderer {
  void quad(const Node& n, Rect content, Rect, const Paint&) override { quads += sees(n.world(), content); }
  bool sees(const Transform& world, Rect own) const override {
    const Vec2 a = world.flat({own.x, own.y}), b = world.flat({own.right(), own.top()});
    return std::max(a.x, b.x) > 0 && std::min(a.x, b.x) < 1280 && std::max(a.y, b.y) > 0 && std::min(a.y, b.y) < 720;
  }
  int quads = 0;
};

struct Picture : Node {
  Picture() { size({60, 60}); }
  void draw(Renderer& r) override { r.quad(*this, {0, 0, 60, 60}, {}, {}); }
};

// An empty page in a program that finds the game's pictures.
class Stage {
 public:
  Stage() {
    searchPaths({"", "texture"});
    pictureScale(2);
  }
  void frame(benchmark::State& run) {
    program_.step();
    NoChip chip;
    Loop::get().draw(chip);
    run.counters["quads"] = chip.quads;
  }

 private:
  TestApp program_;
};
