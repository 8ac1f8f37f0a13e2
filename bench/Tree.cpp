// What the tree costs a frame, without the drawing itself.
#include "Stage.h"

namespace {

// 512 rows of eight nodes, each with a button, dragged by a finger.
void scrollLadder(benchmark::State& state) {
  Stage stage;
  Node* list = page()->add<Node>();
  Node* content = list->add<Node>();
  list->onTouch({.began = [](auto&) { return true; },
                 .moved =
                     [&](const Touch& t) {
                       content->pos(content->pos() + Vec2{0, t.at.y - t.before.y});
                     }});
  for (int i = 0; i < 512; ++i) {
    Node* row = content->add<Node>({.at = {0, -90.f * float(i)}});
    if (state.range(0)) row->drawsWithin({0, 0, 1280, 90});
    for (int k = 0; k < 6; ++k) row->add<Picture>({.at = {100.f * float(k), 10}});
    row->add<Picture>()->onTouch({.began = [](auto&) { return false; }, .swallow = true});
  }
  content->pos({0, 20'000});
  int y = 0;
  touchBegan(0, {5, 0});
  for (auto _ : state) {
    touchMoved(0, {5, float(y = (y + 7) % 720)});
    stage.frame(state);
  }
}
BENCHMARK(scrollLadder)->ArgName("rows skipped whole")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

void moveSprites(benchmark::State& state) {
  Stage stage;
  for (int i = 0; i < 500; ++i) page()->add<Node>({.at = {2.f * float(i), 100}})->add<Picture>();
  for (auto _ : state) {
    for (Node* n : page()->children()) n->pos(n->pos() + Vec2{0.01f, 0}), n->turn(n->turn() + 1);
    stage.frame(state);
  }
}
BENCHMARK(moveSprites)->Unit(benchmark::kMicrosecond);

void runActions(benchmark::State& state) {
  Stage stage;
  for (int i = 0; i < 500; ++i) {
    Node* n = page()->add<Picture>({.at = {2.f * float(i), 100}});
    n->run(forever(sequence(moveBy({0, 50}, 1), moveBy({0, -50}, 1))));
    n->run(forever(turnBy(360, 3)));
    n->run(forever(sequence(fadeTo(100, 1), fadeTo(255, 1))));
  }
  for (auto _ : state) stage.frame(state);
}
BENCHMARK(runActions)->Unit(benchmark::kMicrosecond);

void pressAmongListeners(benchmark::State& state) {
  Stage stage;
  for (int i = 0; i < 512; ++i) page()->add<Picture>()->onTouch({.began = [n = page()](const Touch& t) { return t.in(*n).x < 0; }});
  for (auto _ : state) {
    touchBegan(0, {5, 5});
    touchEnded(0);
    Loop::get().frame(1 / 60.f);
  }
}
BENCHMARK(pressAmongListeners)->Unit(benchmark::kMicrosecond);

void changePages(benchmark::State& state) {
  Stage stage;
  for (auto _ : state) {
    auto next = make<Node>();
    for (int i = 0; i < 4000; ++i) next->add<Picture>();
    showPage(next);
    Loop::get().frame(1 / 60.f);
  }
}
BENCHMARK(changePages)->Unit(benchmark::kMicrosecond);

}  // namespace
