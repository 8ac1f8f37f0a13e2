// What a tab of the store costs to open and to slide, with a short and a long catalogue.
#include "Stage.h"
#include "core/Json.h"
#include "store/catalogue/Api.h"
#include "store/page/CosmeticTab.h"
#include "store/page/ItemRow.h"

namespace {

constexpr TabInfo outfitsTab{StoreTab::Combine, "kombin", "Combine", "kombin"};

ItemRow* addRowFor(int items) {
  Body marks, prices;
  for (int id = 201; id < 201 + items; ++id) {
    marks.add(std::to_string(id), "Y");
    prices.add(std::to_string(id), std::to_string(id * 10));
  }
  const Body catalogue{{"available", Body{{"kombin", marks}}}, {"kombin", prices}};
  QXAssetManager::getInstance()->parse150(Body{{"status", "ok"}, {"result", catalogue}}.text());
  return page()->add<ItemRow>({.at = {640, 200}});
}

void OpenATab(benchmark::State& run) {
  Stage stage;
  const Outfit outfit;
  ItemRow* row = addRowFor(int(run.range(0)));
  for (auto _ : run) {
    row->show(std::make_unique<CosmeticTab>(outfitsTab, outfit), 0);
    stage.frame(run);
  }
}
BENCHMARK(OpenATab)->ArgName("items")->Arg(20)->Arg(2000)->Unit(benchmark::kMillisecond);

void SlideTheRow(benchmark::State& run) {
  Stage stage;
  const Outfit outfit;
  ItemRow* row = addRowFor(int(run.range(0)));
  row->show(std::make_unique<CosmeticTab>(outfitsTab, outfit), 0);
  int frames = 0;
  for (auto _ : run) {
    if (++frames % 10 == 0) row->onWheel(frames / 150 % 2 ? -1 : 1);
    stage.frame(run);
  }
}
BENCHMARK(SlideTheRow)->ArgName("items")->Arg(20)->Arg(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
