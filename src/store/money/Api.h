// Paying: with gold and diamonds, and with real money.
#pragma once

#include <string>

#include "IAPManager.h"
#include "core/Words.h"

class Json;
class PopupBase;

enum class Currency { gold, diamonds };

struct Price {
  int amount = 0;
  bool diamonds = false;
  Currency currency() const { return diamonds ? Currency::diamonds : Currency::gold; }
};

bool affordable(Price price);
// If the player can't afford it, opens the prompt below and returns false.
bool payable(Price price, std::string message = "", bool freeRoom = false);

// Says that gold or diamonds are short. `message` is translated already; `freeRoom` adds the way to the room without entry fee.
PopupBase* openNotEnoughCurrency(Currency currency, std::string message = "", bool freeRoom = false, Fn onXClose = {});

void takeBalances(const Json& balances);  // "gold" and "diamond", as far as they are there; fetches them if neither is

PopupBase* openMarket();  // gold for diamonds
void openMarketSoon();    // after a moment, so that the popup that leads to it can close
void closeMarket();       // also one that is about to open

// Sells `product` for real money. `bought` runs only if the purchase succeeds, once catalogue and balances have been fetched again.
void buyProduct(Alive::Token owner, std::string product, Fn bought);
