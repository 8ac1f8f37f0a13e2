#include "IAPManager.h"

#include <algorithm>
#include <optional>
#include <set>

#include "Commands.h"
#include "Paying.h"
#include "Receipts.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "store/ads/Api.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/offers/Api.h"
#include "store/offers/SaleSchedule.h"
#include "store/seasonal/Api.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

constexpr std::string_view removeAdsProduct = "remove_ads2";
constexpr std::string_view bundleWithoutAds = "special_bundle_4";
constexpr float longestPayment = 120;  // seconds under the overlay; a later report still counts

enum class Verdict { granted, refused, undecided };

Verdict verdictOf(const Reply& reply) {
  if (reply.ok) return Verdict::granted;
  return undecided(reply) ? Verdict::undecided : Verdict::refused;
}

void sayRestored(bool restored) {
  if (restored)
    DialogSimpleAlert::show(tr("Restore Successful"), tr("Restore process is completed successfully."));
  else
    DialogSimpleAlert::show(tr("Restore Failed"), tr("No products were restored."));
}

}  // namespace

struct IAPManager::State {
  // What the player waits for under the overlay: a purchase, or that earlier ones are restored.
  struct Waiting {
    std::string product{};  // "" = a restore
    Completion done{};
    Busy overlay{longestPayment};
    std::string receipt{};  // its key, once the activity has reported it

    bool expects(const std::string& reported, int state) const {
      if (!receipt.empty()) return false;
      if (product.empty()) return state != Bought;
      return reported == product || (reported.empty() && state == Failed);
    }
    void end(const std::string& bought, int state, const Json& result = {}) {
      overlay.end();
      const std::string kind = result.text("springBundleProductType");
      const bool gaveItem = !kind.empty() && !result.text("springBundleProductID").empty();
      engine::fire(done, bought, state, result.text("id"), gaveItem ? kind : "", gaveItem ? result.number("springBundleProductID") : 0);
    }
  };

  std::optional<Waiting> waiting{};
  std::set<std::string> onTheirWay{};  // keys of receipts
};

IAPManager::IAPManager() : state_(std::make_unique<State>()) {}
IAPManager::~IAPManager() = default;

IAPManager* IAPManager::getInstance() {
  static auto* instance = new IAPManager;
  return instance;
}

void IAPManager::purchase(const std::string& product, Completion done) {
  state_->waiting = State::Waiting{product, std::move(done)};
  // If the player has already paid for it, report that receipt instead of charging him again. Forget an earlier refusal, because a second
  // one would drop the receipt, and two taps may come in the same bad moment.
  const Payer payer = receipts::presentPayer();
  for (Receipt paid : receipts::all()) {
    if (paid.product != product || paid.payer != payer) continue;
    paid.refused = false;
    return report(paid);
  }
  receipts::noteOrder(product);
  Bridge::getInstance()->purchase(product);
}

void IAPManager::restorePurchases() {
  state_->waiting = State::Waiting{.overlay = Busy()};
  Bridge::getInstance()->restorePurchases();
}

void IAPManager::stopWaiting() {
  state_->waiting.reset();
  state_->onTheirWay.clear();
}

void IAPManager::purchaseConcluded(const std::string& product, int state, const std::string& signature, const std::string& signedData) {
  if (delegate()->pageState == pages::Intro) return;  // the activity reports unfinished purchases again after the login
  if (state == NothingToRestore || state == Failed) return nothingBought(product, state);
  report(receipts::keep({receipts::presentPayer(), product, state, signature, signedData}));
}

void IAPManager::nothingBought(const std::string& product, int state) {
  std::optional<State::Waiting> waiting;
  if (state_->waiting && state_->waiting->expects(product, state)) waiting = std::exchange(state_->waiting, {});
  receipts::dropOrder(waiting ? waiting->product : product);
  if (waiting) waiting->end(product, Failed);
  if (state == NothingToRestore) sayRestored(false);
}

// If it can't be sent yet, the next home page sends it.
void IAPManager::report(const Receipt& receipt) {
  if (receipt.payer != receipts::presentPayer()) return;
  if (state_->waiting && state_->waiting->expects(receipt.product, receipt.state)) state_->waiting->receipt = receipt.key();
  // On these pages nobody is logged in, or it isn't known yet who.
  const bool tooEarly = delegate()->pageState == pages::Splash || delegate()->pageState == pages::Register;
  if (tooEarly || delegate()->offline) return endWaiting(receipt, {.silent = true});
  sendPurchaseData(receipt);
}

void IAPManager::checkSendDataAvailable() {
  if (delegate()->offline) return;
  if (adsInQuestion()) askSpending(account);
  const Payer payer = receipts::presentPayer();
  for (Receipt receipt : receipts::all()) {
    if (receipt.payer.user.empty()) receipt.payer = payer;
    if (receipt.payer == payer) sendPurchaseData(receipts::keep(receipt));
  }
}

void IAPManager::sendPurchaseData(const Receipt& receipt) {
  if (!state_->onTheirWay.insert(receipt.key()).second) return;
  const Body report{{"device", delegate()->platformName},
                    {"product", receipt.product},
                    {"restore", receipt.state == Restored},
                    {"signature", receipt.signature},
                    {"signedData", receipt.signedData}};
  auto answered = [this, receipt](const Reply& reply) {
    state_->onTheirWay.erase(receipt.key());
    settle(receipt, reply);
    GameManager::fetchProfileData();  // also after a refusal, because an earlier ok may have been lost
    endWaiting(receipt, reply);
  };
  ask(account, command::reportPurchase, report, answered, {.secret = true, .once = true});
}

// If the game is killed anywhere in here, it reports the purchase again next time. Crediting it twice changes nothing.
void IAPManager::settle(const Receipt& receipt, const Reply& reply) {
  const Verdict verdict = verdictOf(reply);
  if (verdict == Verdict::undecided) return;
  if (verdict == Verdict::refused && !receipt.refused) return receipts::noteRefusal(receipt);  // the next home page asks once more
  {
    StoreTogether together;
    if (verdict == Verdict::granted) credit(receipt);
    receipts::drop(receipt);
  }
  // Wait for the payer's last receipt, because this finishes all purchases, also those that the server hasn't answered yet.
  if (std::ranges::count(receipts::all(), receipt.payer, &Receipt::payer) == 0) Bridge::getInstance()->finishTransactions();
}

void IAPManager::credit(const Receipt& receipt) {
  if (receipt.product == removeAdsProduct || receipt.product == bundleWithoutAds) AdManager::getInstance()->setPurchasedRemoveAds();
  if (receipt.product != bundleWithoutAds) {
    adsInQuestion() = true;
    askSpending(account);
  }
  if (const int outfit = feastOutfit(receipt.product)) {
    PurchaseManager::getInstance()->purchaseItem("kombin", outfit);
    FeastPopup::closeActivePopup();  // or it could be paid for again
  }
  if (SaleSchedule::stored().sells(receipt.product)) OfferManager::getInstance()->userDidPurchaseAnOffer();
  OfferManager::getInstance()->didSpendMoney();
  if (receipt.product.starts_with("bundle_packet"))
    BundleOfferManager::getInstance()->bundleBought(receipt.product);
  else
    BundleOfferManager::getInstance()->clearRichnessData();
  Bridge::getInstance()->sendAdjustData();
}

void IAPManager::endWaiting(const Receipt& receipt, const Reply& reply) {
  std::optional<State::Waiting> waiting;
  if (state_->waiting && state_->waiting->receipt == receipt.key()) waiting = std::exchange(state_->waiting, {});
  if (waiting) {
    waiting->end(receipt.product, reply.ok ? receipt.state : Failed, reply.result);
  } else if (reply.ok) {  // bought earlier: nobody else fetches what it held
    QXAssetManager::getInstance()->fetchStoreData();
    SpecialProductManager::getInstance()->getSpecialProductData(true);
  }

  if (verdictOf(reply) == Verdict::undecided) {
    if (waiting) refused(reply, tr("Purchase"), tr("Your purchase is saved and will be completed later."));
  } else if (waiting && !waiting->product.empty()) {
    refused(reply, tr("Purchase"));
  } else if (receipt.product == removeAdsProduct && (waiting || reply.ok)) {
    sayRestored(reply.ok);
  }
}
