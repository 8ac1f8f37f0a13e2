#pragma once

#include <benchmark/benchmark.h>

#include "engine/Loop.h"
#include "engine/RawInput.h"
#include "engine/Screen.h"

using namespace engine;

struct Blank : App {
  bool onStart() override { return true; }
};

// Takes the place of the graphics chip: looks at every corner as the real one does, and drops it.
struct NoChip : Renderer {
  void quad(const Node& n, Rect content, Rect, const Paint&) override { quads += sees(n.world(), content); }
  void triangles(const std::vector<Vertex>&, const std::vector<uint16_t>&, const Paint&) override {}
  bool sees(const Transform& world, Rect own) const override {
    const Vec2 a = world.flat({own.x, own.y}), b = world.flat({own.right(), own.top()});
    return std::max(a.x, b.x) > 0 && std::min(a.x, b.x) < 1280 && std::max(a.y, b.y) > 0 && std::min(a.y, b.y) < 720;
  }
  void clip(Rect) override {}
  void clip(const Sprite&, float, const Node*) override {}
  void unclip() override {}
  int quads = 0;
};

struct Picture : Node {
  Picture() { size({60, 60}); }
  void draw(Renderer& r) override { r.quad(*this, {0, 0, 60, 60}, {}, {}); }
};

class Stage {
 public:
  Stage() {
    Loop::get().start(app_, {1280, 720});
    showPage(make<Node>());
    Loop::get().frame(1 / 60.f);
  }
  ~Stage() { Loop::get().end(); }
  void frame(benchmark::State& state) {
    Loop::get().frame(1 / 60.f);
    NoChip chip;
    Loop::get().draw(chip);
    state.counters["quads"] = chip.quads;
  }

 private:
  Blank app_;
};
