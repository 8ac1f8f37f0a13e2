// What the tree costs a frame, without the drawing itself.
#include "Stage.h"

namespace {

// 512 rows of eight nodes, each with a button, dragged by a finger.
void ScrollLadder(benchmark::State& run) {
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
    for (int k = 0; k < 6; ++k) row->add<Picture>({.at = {100.f * float(k), 10}});
    row->add<Picture>()->onTouch({.began = [](auto&) { return false; }, .swallow = true});
  }
  content->pos({0, 20'000});
  int y = 0;
  touchBegan(0, {5, 0});
  for (auto _ : run) {
    touchMoved(0, {5, float(y = (y + 7) % 720)});
    stage.frame(run);
  }
}
BENCHMARK(ScrollLadder)->Unit(benchmark::kMicrosecond);

void MoveSprites(benchmark::State& run) {
  Stage stage;
  for (int i = 0; i < 500; ++i) page()->add<Node>({.at = {2.f * float(i), 100}})->add<Picture>();
  for (auto _ : run) {
    for (Node* n : page()->children()) n->pos(n->pos() + Vec2{0.01f, 0}), n->turn(n->turn() + 1);
    stage.frame(run);
  }
}
BENCHMARK(MoveSprites)->Unit(benchmark::kMicrosecond);

// 500 sprites with three endless actions each.
void RunActions(benchmark::State& run) {
  Stage stage;
  for (int i = 0; i < 500; ++i) {
    Node* n = page()->add<Picture>({.at = {2.f * float(i), 100}});
    n->run(forever(sequence(moveBy({0, 20}, .3f, ease::out(2)), moveBy({0, -20}, .3f, ease::in(2)))));
    n->run(forever(sequence(turnTo(5, .7f, ease::inOut(3)), turnTo(-5, .7f, ease::inOut(3)))));
    n->run(forever(sequence(delay(.5f), fadeTo(100, .25f), fadeTo(255, .25f))));
  }
  for (auto _ : run) stage.frame(run);
}
BENCHMARK(RunActions)->Unit(benchmark::kMicrosecond);

void PressAmongListeners(benchmark::State& run) {
  Stage stage;
  for (int i = 0; i < 512; ++i) page()->add<Picture>()->onTouch({.began = [n = page()](const Touch& t) { return t.in(*n).x < 0; }});
  for (auto _ : run) {
    touchBegan(0, {5, 5});
    touchEnded(0);
    Loop::get().frame(1 / 60.f);
  }
}
BENCHMARK(PressAmongListeners)->Unit(benchmark::kMicrosecond);

void ChangePages(benchmark::State& run) {
  Stage stage;
  for (auto _ : run) {
    auto next = make<Node>();
    for (int i = 0; i < 4000; ++i) next->add<Picture>();
    showPage(next);
    Loop::get().frame(1 / 60.f);
  }
}
BENCHMARK(ChangePages)->Unit(benchmark::kMicrosecond);

}  // namespace
