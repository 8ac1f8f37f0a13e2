#include "OfferManager.h"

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
#include "progress/Api.h"
#include "social/Api.h"
#include "store/Api.h"
#include "store/money/Paying.h"

namespace {

SaleSchedule sales;

bool saleCanShow() {
  return IAPManager::getDiamondPacketAmmount(0) > 0 && IAPManager::pricesKnown() && !FortuneWheelButton::willShowPopupAtMenu();
}

void scheduleReminder(int minutes) {
  const int index = storeIndexOf(sales.packet);
  const int percent = IAPManager::discountPercent(index, 1);
  if (percent < 10 || percent > 90) return;
  const std::string amount = intFormat(IAPManager::getDiamondPacketAmmount(index));
  const auto& language = *LocalizationManager::getInstance();
  const std::string words = language.english || language.turkish
                                ? tr("SPECIAL OFFER: %s DIAMOND packet is %i percent discounted just for you!")
                                : tr("Packet of %s DIAMOND is %i percent discounted only for you right now!");
  const std::string text = language.arabic ? sformat(words, percent, amount) : sformat(words, amount, percent);
  NotificationManager::getInstance()->unscheduleNotification("OFFER_NOTIFICATION");
  NotificationManager::getInstance()->scheduleNotification("OFFER_NOTIFICATION", text, minutes + 2, true);
}

}  // namespace

OfferManager::OfferManager() = default;

OfferManager* OfferManager::getInstance() {
  static auto* instance = new OfferManager;
  return instance;
}

void OfferManager::justLoggedIn() { sales = SaleSchedule::stored(); }

void OfferManager::isNewUser() {
  sales = {.userType = UserType::fresh, .spendingKnown = true, .packet = 2};
  sales.store();
}

void OfferManager::clearData() {
  sales = {};
  sales.store();
}

bool OfferManager::hasSpent() const { return sales.hasSpent; }

void OfferManager::didSpendMoney() {
  sales = SaleSchedule::stored();                              // a receipt may be confirmed before the login has loaded it
  if (sales.notePayment() && !sales.active) createNewOffer();  // a draw would change the packet of a sale that runs
  sales.store();
}

void OfferManager::userDidPurchaseAnOffer() {
  sales = SaleSchedule::stored();
  sales.noteOfferBought();
  sales.store();
  removeCorner(cornerBadge);
}

void OfferManager::createNewOffer() {
  const int minutes = sales.draw(engine::wholeEpochSeconds(), UserSettings::getInstance()->getGold());
  sales.store();
  if (sales.type == SaleType::timed) scheduleReminder(minutes);
}

bool OfferManager::checkShowOffer() {
  if (delegate()->offline) return false;
  switch (sales.next(engine::wholeEpochSeconds())) {
    case SaleSchedule::Step::wait:
      break;
    case SaleSchedule::Step::askServer:
      fetchSpending();
      break;
    case SaleSchedule::Step::draw:
      createNewOffer();
      break;
    case SaleSchedule::Step::show:
      if (!saleCanShow()) break;
      showOffer();
      return true;
    case SaleSchedule::Step::showCorner:
      if (!cornerBadge && IAPManager::pricesKnown()) addCornerBadge();
      break;
    case SaleSchedule::Step::end:
      removeCorner(cornerBadge);
      sales.active = false;
      sales.store();
      break;
  }
  return false;
}

void OfferManager::fetchSpending() {
  askSpending(engine::page()->alive, [this](const Json& spending) {
    if (spending.text("count").empty()) return;
    if (spending.number("count") > 0) didSpendMoney();
    sales.spendingKnown = true;
    sales.store();
  });
}

void OfferManager::showOffer() {
  const Sale sale{.packet = sales.packet, .type = sales.type, .secondsLeft = double(sales.length)};
  if (sale.type == SaleType::flash) {
    createNewOffer();
  } else {
    sales.begin(engine::wholeEpochSeconds());
    sales.store();
  }
  BundleOfferManager::getInstance()->postponeOffer = true;
  Bridge::getInstance()->reportGAIEvent("Offer", "Show", sale.label());
  stage::openSoon([this, sale] {
    openPopup<PopupSale>(sale)->onClose([this] {
      checkShowOffer();
      shrinkIntoCorner(cornerBadge, 9);
    });
  });
}

void OfferManager::addCornerBadge() {
  cornerBadge = addCornerOffer(Corner::right, "popup/sale/goldOfferCornerBadge.png", sales.secondsLeft(engine::wholeEpochSeconds()),
                               [this] { reopenSale(); });
  cornerBadge->name("sale corner");
}

void OfferManager::reopenSale() {
  cornerBadge->visible(false);
  const Sale sale{.packet = sales.packet, .type = SaleType::reopened, .secondsLeft = sales.secondsLeft(engine::wholeEpochSeconds())};
  openPopup<PopupSale>(sale)->onClose([this] {
    checkShowOffer();
    shrinkIntoCorner(cornerBadge, 8);
  });
}

bool checkShowOffers() {
  const bool sale = OfferManager::getInstance()->checkShowOffer();
  const bool bundle = BundleOfferManager::getInstance()->checkShowOffer();
  return sale || bundle;
}

void setCornerOffersVisible(bool show) {
  for (const auto& corner : {OfferManager::getInstance()->cornerBadge, BundleOfferManager::getInstance()->minimizedOfferButton})
    if (corner) corner->visible(show);
}
