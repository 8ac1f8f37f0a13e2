// What a list costs a frame while a finger drags it, without the drawing itself.
#include "Stage.h"
#include "ui/CustomScrollNode.h"
#include "ui/Make.h"

namespace {

void scrollRows(benchmark::State& state) {
  Stage stage;
  auto view = make<Sprite>("empty.png");
  view->stretch(800, 600);
  auto* list = page()->add<CustomScrollNode>({.at = {640, 360}})->init(std::move(view));
  for (int i = 0; i < state.range(0); ++i) {
    Node* row = list->content->add<Node>({.at = {0, -80.f * float(i)}});
    if (state.range(1)) row->drawsWithin({-400, -40, 800, 80});
    row->add<Picture>();
    addText(row, {.at = {-200, 0}}, "Goalkeeper", look(30));
    addButton(row, {.at = {300, 0}, .height = 60}, "button/green-150x50.png", "Add", [] {});
  }
  list->calculateLimitsWithHeight(true, 80.f * float(state.range(0)));
  touchBegan(0, {400, 360});
  int y = 0;
  for (auto _ : state) {
    touchMoved(0, {400, float(360 + (y = (y + 7) % 300))});
    stage.frame(state);
  }
}
BENCHMARK(scrollRows)->ArgNames({"rows", "rows skipped whole"})->ArgsProduct({{50, 500, 5000}, {1, 0}})->Unit(benchmark::kMicrosecond);

}  // namespace
