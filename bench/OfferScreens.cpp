// What the offers and the campaign cost to open: each must fit into one frame.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Page.h"
#include "platform/TestStore.h"
#include "store/campaigns/Api.h"
#include "store/campaigns/PopupShowCampaign.h"
#include "store/offers/PopupBundleOffer.h"
#include "store/offers/PopupSale.h"
#include "store/seasonal/Api.h"

namespace {

struct EmptyPage : Page {
  void build() override {}
};

template <class Open>
void openAndClose(benchmark::State& run, Open open) {
  GameApp game;
  TestApp program(game, {.pictures = false});
  platform::answerAsTestStore();
  showPage(make<EmptyPage>());
  program.step(2);
  for (auto _ : run) {
    PopupBase* popup = open();
    program.step();
    popup->close();
  }
}

void OpenSale(benchmark::State& run) {
  openAndClose(run, [] { return openPopup<PopupSale>(Sale{.packet = 5, .secondsLeft = 3600}); });
}
BENCHMARK(OpenSale)->Unit(benchmark::kMicrosecond);

void OpenStarterPack(benchmark::State& run) {
  openAndClose(run, [] {
    const BundleDetail pack = getBundleItem(SpendingLevel::newcomer, 0).value();
    return openPopup<PopupBundleOffer>(BundleOffer{.detail = pack, .end = Deadline::in(3600), .starterPack = true});
  });
}
BENCHMARK(OpenStarterPack)->Unit(benchmark::kMicrosecond);

void OpenFeastBundle(benchmark::State& run) {
  openAndClose(run, [] { return openPopup<PopupSpecialBundle>(); });
}
BENCHMARK(OpenFeastBundle)->Unit(benchmark::kMicrosecond);

void OpenSurpriseBag(benchmark::State& run) {
  openAndClose(run, [] { return openPopup<PopupSummerOffer>(); });
}
BENCHMARK(OpenSurpriseBag)->Unit(benchmark::kMicrosecond);

void OpenCampaign(benchmark::State& run) {
  openAndClose(run, [] { return openPopup<PopupShowCampaign>(false, "", CampaignMode::sponsor); });
}
BENCHMARK(OpenCampaign)->Unit(benchmark::kMicrosecond);

void OpenPromotion(benchmark::State& run) { openAndClose(run, openPromotion); }
BENCHMARK(OpenPromotion)->Unit(benchmark::kMicrosecond);

}  // namespace
