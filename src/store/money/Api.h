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
// False, and the prompt below, when the player has less.
bool payable(Price price, std::string message = "", bool freeRoom = false);

// Says that gold or diamonds are short. `message` is translated already; `freeRoom` adds the way to the room without entry fee.
PopupBase* openNotEnoughCurrency(Currency currency, std::string message = "", bool freeRoom = false, Fn onXClose = {});

void takeBalances(const Json& balances);  // "gold" and "diamond", as far as they are there; fetches them if neither is

PopupBase* openMarket();  // gold for diamonds
void openMarketSoon();    // a moment after whatever led to it has closed
void closeMarket();       // also one that is about to open

// For real money. A failure only sounds; `bought` runs once catalogue, owned items and balances are the server's again.
void buyProduct(Alive::Token owner, std::string product, Fn bought);
