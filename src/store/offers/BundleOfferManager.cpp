#include "BundleOfferManager.h"

#include <functional>

#include "BundleTable.h"
#include "CornerOffer.h"
#include "OfferStage.h"
#include "PopupBundleOffer.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "progress/wheel/Api.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/money/IAPManager.h"
#include "store/money/Paying.h"

namespace {

constexpr double postponement = 800;  // seconds

std::string largestBundle() { return IAPManager::getBundlePacketId(4); }

template <class Change>
void changeBundles(Change change) {
  BundleSchedule bundles = BundleSchedule::stored();
  change(bundles);
  bundles.store();
}

}  // namespace

BundleOfferManager::BundleOfferManager() = default;

BundleOfferManager* BundleOfferManager::getInstance() {
  static auto* instance = new BundleOfferManager;
  return instance;
}

void BundleOfferManager::isNewUser() {
  changeBundles([](BundleSchedule& bundles) { bundles.level = SpendingLevel::newcomer; });
}

// Also drops the items that were drawn for the offer, and removes it from the corner.
void BundleOfferManager::endOffer(void (BundleSchedule::*ending)()) {
  StoreTogether together;
  changeBundles(std::mem_fn(ending));
  dropDrawnBundleItems();
  removeCorner(minimizedOfferButton);
}

void BundleOfferManager::clearData() { endOffer(&BundleSchedule::startOver); }

void BundleOfferManager::clearRichnessData() {
  if (BundleSchedule::stored().level != SpendingLevel::newcomer) endOffer(&BundleSchedule::forgetLevel);
}

void BundleOfferManager::bundleBought(const std::string& product) {
  StoreTogether together;
  clearData();
  if (product == largestBundle()) changeBundles([](BundleSchedule& bundles) { bundles.completedAll = true; });
  PopupBundleOffer::closeActivePopup();
}

void BundleOfferManager::createOfferForUser() {
  changeBundles([](BundleSchedule& bundles) { bundles.created = bundles.determineTimeForScheduledOffer(engine::wholeEpochSeconds()); });
}

void BundleOfferManager::fetchInformationFromServer() {
  askSpending(account, [this](const Json& spending) {
    std::map<std::string, int> counts;
    for (const Json& entry : spending.array("purchasesCount")) counts[entry.text("key")] = entry.number("value");
    changeBundles([&](BundleSchedule& bundles) {
      if (counts[largestBundle()] > 0) bundles.completedAll = true;
      bundles.level = spendingLevelOf(counts);
    });
    createOfferForUser();
  });
}

bool BundleOfferManager::checkShowOffer() {
  const bool shown = arrangeShowOffer();
  postponeOffer = false;
  return shown;
}

bool BundleOfferManager::arrangeShowOffer() {
  if (!delegate()->showBundleOffer || delegate()->offline || !PurchaseManager::getInstance()->listHasCome()) return false;
  switch (
      BundleSchedule::stored().next(engine::wholeEpochSeconds(), Stored<int>(Of::Account, "countToShowFirstBundle", 0, Key::Scrambled))) {
    case BundleSchedule::Step::wait:
      break;
    case BundleSchedule::Step::show:
      return !FortuneWheelButton::willShowPopupAtMenu() && showOffer();
    case BundleSchedule::Step::showCorner:
      showMinimizedOffer();
      break;
    case BundleSchedule::Step::reject:
      changeBundles([](BundleSchedule& bundles) { bundles.countRejection(); });
      [[fallthrough]];
    case BundleSchedule::Step::replace:
      endOffer(&BundleSchedule::cancel);
      if (BundleSchedule::stored().level == SpendingLevel::unknown)
        fetchInformationFromServer();
      else
        createOfferForUser();
      break;
  }
  return false;
}

bool BundleOfferManager::showOffer() {
  BundleSchedule bundles = BundleSchedule::stored();
  bundles.created = postponeOffer ? engine::wholeEpochSeconds() + postponement : engine::wholeEpochSeconds();
  bundles.seen = postponeOffer ? 0 : bundles.created;
  bundles.store();
  if (postponeOffer || !IAPManager::pricesKnown() || !showBundleOfferPopup(false)) return false;
  Bridge::getInstance()->reportGAIEvent("Bundle Offer", "show", to_string(int(bundles.level)));
  return true;
}

bool BundleOfferManager::showBundleOfferPopup(bool fromCorner) {
  const BundleSchedule bundles = BundleSchedule::stored();
  const std::optional<BundleDetail> detail = getBundleItem(bundles.level, bundles.orderNumber);
  if (!detail) {
    endOffer(&BundleSchedule::cancel);
    return false;
  }
  const BundleOffer offer{.detail = *detail,
                          .end = engine::Deadline::in(bundles.secondsLeft(engine::wholeEpochSeconds())),
                          .starterPack = bundles.level == SpendingLevel::newcomer,
                          .playOpenSound = !fromCorner};
  auto open = [this, offer] {
    openPopup<PopupBundleOffer>(offer)->onClose([this] {
      checkShowOffer();
      shrinkIntoCorner(minimizedOfferButton, 9);
    });
  };
  if (fromCorner)
    open();
  else
    stage::openSoon(open);
  return true;
}

void BundleOfferManager::showMinimizedOffer() {
  using namespace engine;
  if (minimizedOfferButton || !IAPManager::pricesKnown()) return;
  const double left = BundleSchedule::stored().secondsLeft(engine::wholeEpochSeconds());
  minimizedOfferButton = addCornerOffer(Corner::left, "popup/bundleoffer/offer-icon.png", left, [this] {
    minimizedOfferButton->visible(false);
    showBundleOfferPopup(true);
  });
  minimizedOfferButton->name("bundle corner");
  const Vec2 rest{.03_h, .03_h};
  auto* gift = minimizedOfferButton->holder->add<Sprite>({.at = rest, .height = .05_h}, "popup/bundleoffer/offer-box.png");
  gift->run(forever(sequence(shake({.002_h, .002_h}, .6f), moveTo(rest, 0), delay(4.5f))));
}
