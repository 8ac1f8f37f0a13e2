#include "Receipts.h"

#include <algorithm>

#include "IAPManager.h"
#include "core/Delegate.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "net/ServerSettings.h"

namespace {

Stored<std::string> storedReceipts() { return Stored<std::string>("IAP_receipts"); }
Stored<std::string> storedOrders() { return Stored<std::string>("IAP_orders"); }  // receipts to come, the latest first

// Where earlier versions kept their single report.
Stored<std::string> singleReport() { return Stored<std::string>("IAP_sendDataJSON"); }
Stored<std::string> singleProduct() { return Stored<std::string>("IAP_sendDataProduct"); }
Stored<int> singleState() { return Stored<int>("IAP_sendDataState"); }

std::vector<Receipt> read(const Stored<std::string>& stored) {
  const std::string here = receipts::presentPayer().server;  // for receipts of earlier versions, which named no server
  std::vector<Receipt> list;
  for (const Json& r : Json::parse(stored.get()).array(""))
    list.push_back({{r.text("server", here), r.text("user")},
                    r.text("product"),
                    r.number("state"),
                    r.text("signature"),
                    r.text("signedData"),
                    r.flag("refused")});
  return list;
}

void write(Stored<std::string> stored, const std::vector<Receipt>& list) {
  std::vector<Body> entries;
  for (const Receipt& r : list)
    entries.push_back({{"server", r.payer.server},
                       {"user", r.payer.user},
                       {"product", r.product},
                       {"state", r.state},
                       {"signature", r.signature},
                       {"signedData", r.signedData},
                       {"refused", r.refused}});
  stored = Body::Value(entries).json;
}

void saveReceipts(const std::vector<Receipt>& list) {
  StoreTogether together;
  write(storedReceipts(), list);
  singleReport().erase();
  singleProduct().erase();
  singleState().erase();
}

// Takes the latest order for the one that was paid, and drops earlier ones, which must have failed without a report.
Payer takeOrder(const std::string& product, const Payer& otherwise) {
  std::vector<Receipt> orders = read(storedOrders());
  const auto latest = std::ranges::find(orders, product, &Receipt::product);
  if (latest == orders.end()) return otherwise;
  const Payer payer = latest->payer;
  std::erase_if(orders, [&](const Receipt& order) { return order.product == product; });
  write(storedOrders(), orders);
  return payer;
}

}  // namespace

Payer receipts::presentPayer() { return {chosenServer(), delegate()->offline ? "" : UserSettings::getInstance()->getUserID()}; }

void receipts::noteOrder(const std::string& product) {
  std::vector<Receipt> orders = read(storedOrders());
  orders.insert(orders.begin(), {presentPayer(), product});
  write(storedOrders(), orders);
}

void receipts::dropOrder(const std::string& product) {
  std::vector<Receipt> orders = read(storedOrders());
  const auto latest = std::ranges::find(orders, product, &Receipt::product);
  if (latest == orders.end()) return;
  orders.erase(latest);
  write(storedOrders(), orders);
}

std::vector<Receipt> receipts::all() {
  std::vector<Receipt> list = read(storedReceipts());
  if (const Json single = Json::parse(singleReport().get()); single.isObject())
    list.push_back({{}, singleProduct(), singleState(), single.text("signature"), single.text("signedData")});
  return list;
}

Receipt receipts::keep(const Receipt& receipt) {
  StoreTogether together;
  std::vector<Receipt> list = all();
  auto kept = std::ranges::find(list, receipt.key(), &Receipt::key);
  if (kept == list.end()) {
    kept = list.insert(kept, receipt);
    if (receipt.state != IAPManager::Restored) kept->payer = takeOrder(receipt.product, receipt.payer);
  }
  if (kept->payer.user.empty()) kept->payer = receipt.payer;
  saveReceipts(list);
  return *kept;
}

void receipts::noteRefusal(const Receipt& receipt) {
  std::vector<Receipt> list = all();
  for (Receipt& kept : list)
    if (kept.key() == receipt.key()) kept.refused = true;
  saveReceipts(list);
}

void receipts::drop(const Receipt& receipt) {
  std::vector<Receipt> list = all();
  std::erase_if(list, [&](const Receipt& kept) { return kept.key() == receipt.key(); });
  saveReceipts(list);
}
