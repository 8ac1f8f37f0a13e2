#include "TestStore.h"

#include <cstdio>
#include <random>
#include <sstream>

#include "Activity.h"
#include "engine/Store.h"

namespace platform {
namespace {

// Lists of receipts, one a line. Like a real store, this one remembers them when the game is killed.
constexpr const char* unfinishedKey = "testStore/unfinished";
constexpr const char* lastingKey = "testStore/lasting";
enum TestPurchaseState { nothingToRestore = -1, bought = 1, restored = 2 };

std::string receiptsUnder(const char* key) { return engine::store().get<std::string>(key, ""); }

void setReceipts(const char* key, const std::string& lines) {
  engine::store().set(key, lines);
  engine::store().flush();
}

void reportReceipts(const std::string& lines, int state) {
  std::istringstream all(lines);
  for (std::string receipt; std::getline(all, receipt);)
    activity().raise("purchaseConcluded", receipt.substr(receipt.find(' ') + 1), state, testStoreSignature, receipt);
}

float testPrice(const Call& call) {
  constexpr float steps[] = {.99f, 1.99f, 3.99f, 9.99f, 19.99f, 49.99f};
  const std::string& product = std::get<std::string>(call.args.at(0));
  const size_t digit = product.find_first_of("123456");
  const float price = steps[digit == std::string::npos ? 1 : product[digit] - '1'];
  return product.find("promotion") == std::string::npos ? price : price / 2;
}

std::string testPriceText(float price) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f TEST", price);
  return text;
}

}  // namespace

void answerAsTestStore() {
  auto does = [](std::string method, auto act) {
    activity().answer(std::move(method), [act](const Call& call) -> Value {
      act(call);
      return {};
    });
  };
  activity().answer("getProductPriceNumber", [](const Call& call) -> Value { return testPrice(call); });
  activity().answer("getProductPrice", [](const Call& call) -> Value { return testPriceText(testPrice(call)); });
  activity().answer("getProductPriceWithDiscount",
                    [](const Call& call) -> Value { return testPriceText(testPrice(call) * float(std::get<int>(call.args.at(1))) / 100); });

  does("purchase", [](const Call& call) {
    const std::string& product = std::get<std::string>(call.args.at(0));
    const std::string receipt = std::to_string(std::random_device()()) + " " + product + "\n";
    if (product.starts_with("remove_ads")) setReceipts(lastingKey, receipt);
    setReceipts(unfinishedKey, receiptsUnder(unfinishedKey) + receipt);
    reportReceipts(receipt, bought);
  });
  does("checkUnfinishedTransactions", [](const Call&) { reportReceipts(receiptsUnder(unfinishedKey), bought); });
  does("finishTransactions", [](const Call&) { setReceipts(unfinishedKey, ""); });
  does("restorePurchases", [](const Call&) {
    if (receiptsUnder(lastingKey).empty()) activity().raise("purchaseConcluded", "", int(nothingToRestore), "", "");
    reportReceipts(receiptsUnder(lastingKey), restored);
  });
}

}  // namespace platform
