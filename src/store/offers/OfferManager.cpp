#include "OfferManager.h"

#include "Api.h"
#include "CornerOffer.h"
#include "OfferStage.h"
#include "PopupSale.h"
#include "SaleSchedule.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "progress/wheel/Api.h"
#include "social/news/Api.h"
#include "store/money/Api.h"
#include "store/money/Paying.h"

namespace {

template <class Change>
void changeSales(Change change) {
  SaleSchedule sales = SaleSchedule::stored();
  change(sales);
  sales.store();
}

// The game's server says what a packet holds, the platform's store what it costs.
bool packetsKnown() { return IAPManager::getDiamondPacketAmmount(0) > 0 && IAPManager::pricesKnown(); }

void scheduleReminder(int packet, int minutes) {
  const int index = storeIndexOf(packet);
  const int percent = IAPManager::discountPercent(index, 1);
  if (percent < 10 || percent > 90) return;
  const std::string amount = intFormat(IAPManager::getDiamondPacketAmmount(index));
  const auto& language = *LocalizationManager::getInstance();
  const std::string words = language.english || language.turkish
                                ? tr("SPECIAL OFFER: %s DIAMOND packet is %i percent discounted just for you!")
                                : tr("Packet of %s DIAMOND is %i percent discounted only for you right now!");
  const std::string text = sformat(words, amount, percent);
  NotificationManager::getInstance()->unscheduleNotification("OFFER_NOTIFICATION");
  NotificationManager::getInstance()->scheduleNotification("OFFER_NOTIFICATION", text, minutes + 2, true);
}

}  // namespace

OfferManager::OfferManager() = default;

OfferManager* OfferManager::getInstance() {
  static auto* instance = new OfferManager;
  return instance;
}

void OfferManager::isNewUser() { SaleSchedule{.userType = UserType::fresh, .spendingKnown = true, .packet = 2}.store(); }

bool OfferManager::hasSpent() const { return SaleSchedule::stored().hasSpent; }

void OfferManager::didSpendMoney() {
  StoreTogether together;
  bool needsOffer = false;
  // No new offer while a sale runs, because that would change the packet that is on sale.
  changeSales([&](SaleSchedule& sales) { needsOffer = sales.notePayment() && !sales.active; });
  if (needsOffer) createNewOffer();
}

void OfferManager::userDidPurchaseAnOffer() {
  changeSales([](SaleSchedule& sales) { sales.noteOfferBought(); });
  removeCorner(cornerBadge);
}

void OfferManager::createNewOffer() {
  changeSales([](SaleSchedule& sales) {
    const int minutes = sales.draw(engine::wholeEpochSeconds(), UserSettings::getInstance()->getGold());
    if (sales.type == SaleType::timed) scheduleReminder(sales.packet, minutes);
  });
}

bool OfferManager::checkShowOffer() {
  if (delegate()->offline) return false;
  switch (SaleSchedule::stored().next(engine::wholeEpochSeconds())) {
    case SaleSchedule::Step::wait:
      break;
    case SaleSchedule::Step::askServer:
      fetchSpending();
      break;
    case SaleSchedule::Step::draw:
      createNewOffer();
      break;
    case SaleSchedule::Step::show:
      if (!packetsKnown() || FortuneWheelButton::willShowPopupAtMenu()) break;
      showOffer();
      return true;
    case SaleSchedule::Step::showCorner:
      if (!cornerBadge && packetsKnown()) addCornerBadge();
      break;
    case SaleSchedule::Step::end:
      removeCorner(cornerBadge);
      changeSales([](SaleSchedule& sales) { sales.active = false; });
      break;
  }
  return false;
}

void OfferManager::fetchSpending() {
  askSpending(engine::page()->alive, [this](const Json& spending) {
    if (spending.text("count").empty()) return;
    if (spending.number("count") > 0) didSpendMoney();
    changeSales([](SaleSchedule& sales) { sales.spendingKnown = true; });
  });
}

void OfferManager::showOffer() {
  const SaleSchedule due = SaleSchedule::stored();
  const Sale sale{.packet = due.packet, .type = due.type, .secondsLeft = double(due.length)};
  if (sale.type == SaleType::flash)
    createNewOffer();
  else
    changeSales([](SaleSchedule& sales) { sales.begin(engine::wholeEpochSeconds()); });
  BundleOfferManager::getInstance()->postponeOffer = true;
  Bridge::getInstance()->reportGAIEvent("Offer", "Show", sale.label());
  stage::openSoon([this, sale] { openSale(sale, 9); });
}

void OfferManager::openSale(const Sale& sale, float cornerFrom) {
  openPopup<PopupSale>(sale)->onClose([this, cornerFrom] {
    checkShowOffer();
    shrinkIntoCorner(cornerBadge, cornerFrom);
  });
}

void OfferManager::addCornerBadge() {
  const double left = SaleSchedule::stored().secondsLeft(engine::wholeEpochSeconds());
  cornerBadge = addCornerOffer(Corner::right, "popup/sale/goldOfferCornerBadge.png", left, [this] { reopenSale(); });
  cornerBadge->name("sale corner");
}

void OfferManager::reopenSale() {
  cornerBadge->visible(false);
  const SaleSchedule sales = SaleSchedule::stored();
  openSale({.packet = sales.packet, .type = SaleType::reopened, .secondsLeft = sales.secondsLeft(engine::wholeEpochSeconds())}, 8);
}

bool checkShowOffers() {
  const bool sale = OfferManager::getInstance()->checkShowOffer();
  const bool bundle = BundleOfferManager::getInstance()->checkShowOffer();
  return sale || bundle;
}
