#include "Payments.h"

#include "Progress.h"
#include "Shop.h"
#include "platform/TestStore.h"
#include "store/money/Commands.h"

namespace standin {
namespace {
const Enrolled<Payments> enrolledPayments("payments");
}

Payments::Payments(World& world) : Subject(world) {
  on(command::buyGold, [this](const Call& call) { return buyGold(call); });
  on(command::reportPurchase, [this](const Call& call) { return takeReceipt(call); });
}

void Payments::keep(Archive& archive) { archive("payers", payers_); }

Json Payments::configured(const std::string& key) const { return Json::parse(world.configuration.at(key).json); }

Answer Payments::buyGold(const Call& call) {
  const Json packet = configured("goldPackages").object(std::to_string(call.body.number("package")));
  if (!packet.isObject()) return refusal("That is not for sale.");
  const Money price{.diamonds = packet.number("diamond")};
  if (!call.player.pay(price)) return tooPoorFor(price);
  call.player.give({.gold = packet.number("gold")});
  world.subject<Events>().advance(call.player, "purchaseGold");
  return ok(balancesOf(call.player));
}

Answer Payments::takeReceipt(const Call& call) {
  const std::string product = call.body.text("product"), receipt = call.body.text("signedData");
  if (call.body.text("signature") != platform::testStoreSignature || !receipt.ends_with(" " + product)) return refusal("Invalid receipt.");
  const auto [payer, first] = payers_.try_emplace(receipt, call.player.id);
  if (payer->second != call.player.id) return refusal("That receipt is somebody else's.");

  Body result{{"id", receipt}};
  if (!first) return ok(result);
  call.player.give({.diamonds = configured("diamondPackages").number(product.substr(0, product.find("_promotion")))});
  paid.emit(call.player, product, result);
  return ok(result);
}

}  // namespace standin
