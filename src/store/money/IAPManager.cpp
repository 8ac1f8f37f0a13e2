#include "IAPManager.h"

#include <optional>
#include <set>

#include "Commands.h"
#include "Receipts.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "store/Api.h"
#include "store/offers/SaleSchedule.h"
#include "ui/DialogSimpleAlert.h"

namespace {

constexpr std::string_view removeAdsProduct = "remove_ads2";
constexpr std::string_view bundleWithoutAds = "special_bundle_4";
constexpr float longestPayment = 120;  // seconds under the overlay; a later report still counts

std::string payingUser() { return delegate()->offline ? "" : UserSettings::getInstance()->getUserID(); }

void sayNothingRestored() { DialogSimpleAlert::show(tr("Restore Failed"), tr("No products were restored.")); }

void finishTransactions() {
  if (delegate()->pageState != pages::Splash) return Bridge::getInstance()->finishTransactions();
  engine::after(app, .5f, [] { Bridge::getInstance()->finishTransactions(); });
}

}  // namespace

struct IAPManager::State {
  struct Running {
    std::string product;
    Completion purchaseCallback;
    Busy overlay{longestPayment};
    std::string receipt{};  // its key, once the activity has reported it
  };

  Completion endPurchase() { return running ? std::exchange(running, {})->purchaseCallback : Completion{}; }

  std::optional<Running> running{};
  std::optional<Busy> restoring{};
  std::set<std::string> onTheirWay{};  // keys of receipts
};

IAPManager::IAPManager() : state_(std::make_unique<State>()) {}
IAPManager::~IAPManager() = default;

IAPManager* IAPManager::getInstance() {
  static auto* instance = new IAPManager;
  return instance;
}

void IAPManager::purchase(const std::string& product, Completion done) {
  state_->running = State::Running{product, std::move(done)};
  Bridge::getInstance()->purchase(product);
}

void IAPManager::restorePurchases() {
  state_->restoring = Busy();
  Bridge::getInstance()->restorePurchases();
}

void IAPManager::stopWaiting() {
  state_->running.reset();
  state_->restoring.reset();
  state_->onTheirWay.clear();
}

void IAPManager::fail(const std::string& product) { engine::fire(state_->endPurchase(), product, Failed, "", "", 0); }

void IAPManager::purchaseConcluded(const std::string& product, int state, const std::string& signature, const std::string& signedData) {
  if (delegate()->pageState == pages::Intro) return;  // unfinished, it is reported again after the login
  if (state == NothingToRestore) {
    state_->restoring.reset();
    state_->running.reset();
    return sayNothingRestored();
  }
  if (state == Failed) return fail(product);

  const Receipt receipt = receipts::keep({payingUser(), product, state, signature, signedData});
  const bool awaited = state_->running && state_->running->product == product && state_->running->receipt.empty();
  if (awaited) state_->running->receipt = receipt.key();
  if (!delegate()->offline && receipt.user == payingUser()) return sendPurchaseData(receipt);

  state_->restoring.reset();
  if (awaited) fail(product);
}

void IAPManager::checkSendDataAvailable() {
  if (delegate()->offline) return;
  for (Receipt receipt : receipts::all()) {
    if (receipt.user.empty()) receipt.user = payingUser();
    if (receipt.user == payingUser()) sendPurchaseData(receipts::keep(receipt));
  }
}

void IAPManager::sendPurchaseData(const Receipt& receipt) {
  if (!state_->onTheirWay.insert(receipt.key()).second) return;
  const Body report{{"device", delegate()->platformName},
                    {"product", receipt.product},
                    {"restore", receipt.state == Restored},
                    {"signature", receipt.signature},
                    {"signedData", receipt.signedData}};
  auto done = [this, receipt](const Reply& reply) { answered(receipt, reply); };
  ask(account, command::reportPurchase, report, done, {.secret = true, .once = true});
}

void IAPManager::answered(const Receipt& receipt, const Reply& reply) {
  state_->onTheirWay.erase(receipt.key());
  const bool decided = !undecided(reply);
  const bool awaited = state_->running && state_->running->receipt == receipt.key();
  const bool restoring = receipt.state == Restored && std::exchange(state_->restoring, {});

  if (decided) {
    receipts::drop(receipt);
    finishTransactions();
  }
  if (reply.ok) credit(receipt);
  GameManager::fetchProfileData();  // also without an ok: an earlier answer may have been lost

  if (awaited && reply.ok) {
    const std::string kind = reply.result.text("springBundleProductType");
    const bool gaveItem = !kind.empty() && !reply.result.text("springBundleProductID").empty();
    return engine::fire(state_->endPurchase(), receipt.product, receipt.state, reply.result.text("id"), gaveItem ? kind : "",
                        gaveItem ? reply.result.number("springBundleProductID") : 0);
  }
  if (awaited) fail(receipt.product);

  if (!decided) {
    if (awaited || restoring) refused(reply, tr("Purchase"), tr("Your purchase is saved and will be completed later."));
  } else if (!awaited && receipt.product == removeAdsProduct) {
    if (reply.ok)
      DialogSimpleAlert::show(tr("Restore Successful"), tr("Restore process is completed successfully."));
    else
      sayNothingRestored();
  }
}

void IAPManager::credit(const Receipt& receipt) {
  if (receipt.product == removeAdsProduct || receipt.product == bundleWithoutAds) AdManager::getInstance()->setPurchasedRemoveAds();
  if (receipt.product != bundleWithoutAds)
    ask(account, command::spending, {}, [](const Reply& reply) {
      if (reply.ok && reply.result.flag("removeAds")) AdManager::getInstance()->setPurchasedRemoveAds();
    });
  if (SaleSchedule::stored().sells(receipt.product)) OfferManager::getInstance()->userDidPurchaseAnOffer();
  OfferManager::getInstance()->didSpendMoney();
  BundleOfferManager::getInstance()->clearRichnessData();
  if (receipt.product.starts_with("bundle_packet")) BundleOfferManager::getInstance()->bundleBought(receipt.product);
  Bridge::getInstance()->sendAdjustData();
}
