#include "Receipts.h"

#include <algorithm>

#include "core/Delegate.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "net/ServerSettings.h"

namespace {

Stored<std::string> storedReceipts() { return Stored<std::string>("IAP_receipts"); }

// Where earlier versions kept their single report.
Stored<std::string> singleReport() { return Stored<std::string>("IAP_sendDataJSON"); }
Stored<std::string> singleProduct() { return Stored<std::string>("IAP_sendDataProduct"); }
Stored<int> singleState() { return Stored<int>("IAP_sendDataState"); }

void saveReceipts(const std::vector<Receipt>& list) {
  std::vector<Body> entries;
  for (const Receipt& r : list)
    entries.push_back({{"server", r.payer.server},
                       {"user", r.payer.user},
                       {"product", r.product},
                       {"state", r.state},
                       {"signature", r.signature},
                       {"signedData", r.signedData}});
  StoreTogether together;
  storedReceipts() = Body::Value(entries).json;
  singleReport().erase();
  singleProduct().erase();
  singleState().erase();
}

}  // namespace

Payer receipts::presentPayer() {
  return {serverAddress(storedServerHost(), storedServerPort()), delegate()->offline ? "" : UserSettings::getInstance()->getUserID()};
}

std::vector<Receipt> receipts::all() {
  const std::string here = presentPayer().server;  // earlier versions noted none
  std::vector<Receipt> list;
  for (const Json& r : Json::parse(storedReceipts().get()).array(""))
    list.push_back(
        {{r.text("server", here), r.text("user")}, r.text("product"), r.number("state"), r.text("signature"), r.text("signedData")});
  if (const Json single = Json::parse(singleReport().get()); single.isObject())
    list.push_back({{}, singleProduct(), singleState(), single.text("signature"), single.text("signedData")});
  return list;
}

Receipt receipts::keep(const Receipt& receipt) {
  std::vector<Receipt> list = all();
  auto kept = std::ranges::find(list, receipt.key(), &Receipt::key);
  if (kept == list.end()) kept = list.insert(kept, receipt);
  if (kept->payer.user.empty()) kept->payer = receipt.payer;
  saveReceipts(list);
  return *kept;
}

void receipts::drop(const Receipt& receipt) {
  std::vector<Receipt> list = all();
  std::erase_if(list, [&](const Receipt& kept) { return kept.key() == receipt.key(); });
  saveReceipts(list);
}
