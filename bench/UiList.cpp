// What a list costs a frame while a finger drags it, without the drawing itself.
#include "Stage.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/CustomScrollNode.h"

namespace {

void addRows(int count, bool byTheList) {
  auto* list = page()->add<CustomScrollNode>({.at = {640, 360}})->init(clipShape(800, 600));
  for (int i = 0; i < count; ++i) {
    Node* row = byTheList ? list->addRow(80) : list->content->add<Node>({.at = {0, -80 * (float(i) + .5f)}});
    row->add<Picture>();
    addText(row, {.at = {-200, 0}}, "Goalkeeper", look(30));
    addButton(row, {.at = {300, 0}, .height = 60}, "button/green-150x50.png", "Add", [] {});
  }
  list->calculateLimitsWithHeight(true, 80.f * float(count));
}

void ScrollRows(benchmark::State& run) {
  Stage stage;
  addRows(int(run.range(0)), run.range(1));
  touchBegan(0, {400, 360});
  int y = 0;
  for (auto _ : run) {
    touchMoved(0, {400, float(360 + (y = (y + 7) % 300))});
    stage.frame(run);
  }
}
BENCHMARK(ScrollRows)->ArgNames({"rows", "laid out by the list"})->ArgsProduct({{50, 500, 5000}, {1, 0}})->Unit(benchmark::kMicrosecond);

void PressARow(benchmark::State& run) {
  Stage stage;
  addRows(int(run.range(0)), true);
  for (auto _ : run) {
    touchBegan(0, {940, 300});
    touchEnded(0);
    stage.frame(run);
  }
}
BENCHMARK(PressARow)->ArgName("rows")->Arg(50)->Arg(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
