// The one way to sell for real money, and the packets of gold and diamonds. Only the server decides whether a purchase counts.
#pragma once

#include <functional>
#include <memory>
#include <string>

struct Receipt;
struct Reply;

class IAPManager {
 public:
  enum PurchaseState { NothingToRestore = -1, Failed = 0, Bought = 1, Restored = 2 };
  // Runs at most once. A state below 1 is a failure; kind and id name what a seasonal bag gave.
  using Completion = std::function<void(std::string product, int state, std::string resultId, std::string itemKind, int itemId)>;
  static constexpr int goldPackets = 4;
  static constexpr int diamondPackets = 6;

  static IAPManager* getInstance();

  static void setGoldPacketData(int index, int gold, int diamonds);
  static int getGoldPacketAmmount(int index);
  static int getGoldPacketPrice(int index);
  static std::string getGoldPacketName(int index);
  static std::string getGoldPacketIcon(int index);

  static void setDiamondPacketData(int index, int diamonds);
  static int getDiamondPacketAmmount(int index);
  static std::string getDiamondPacketId(int index, int variant);  // 0 plain, 1 and 2 promotions; "" = none
  static int getDiamondPacketNo(const std::string& product);
  static std::string getDiamondPacketName(int index);
  static std::string getDiamondPacketIcon(int index);
  static std::string getBundlePacketId(int index);

  static std::string getProductPrice(const std::string& product);  // "" where the activity has none
  static std::string getProductPriceWithDiscount(const std::string& product, float factor);
  static float getProductPriceNumber(const std::string& product);
  static bool hasPrice(const std::string& product);
  static bool pricesKnown();                            // whether the store has answered
  static int discountPercent(int packet, int variant);  // of a diamond packet; 0 without prices

  void purchase(const std::string& product, Completion done);  // under the loading overlay; guard `done` yourself
  void restorePurchases();
  void purchaseConcluded(const std::string& product, int state, const std::string& signature, const std::string& signedData);
  void checkSendDataAvailable();  // reports this player's purchases that the server hasn't settled yet
  void stopWaiting();             // for the activity and for the server; the receipts stay

 private:
  IAPManager();
  ~IAPManager();
  void nothingBought(const std::string& product, int state);
  void report(const Receipt& receipt);
  void sendPurchaseData(const Receipt& receipt);
  void settle(const Receipt& receipt, const Reply& reply);
  void credit(const Receipt& receipt);
  void endWaiting(const Receipt& receipt, const Reply& reply);

  struct State;
  std::unique_ptr<State> state_;
};
