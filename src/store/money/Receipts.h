// The purchases that were paid for, until the server has granted them or refused them for good. They outlast a log-out and the
// program's end.
#pragma once

#include <string>
#include <vector>

struct Payer {
  std::string server{};
  std::string user{};  // "" = nobody was logged in
  bool operator==(const Payer&) const = default;
};

struct Receipt {
  Payer payer{};
  std::string product{};
  int state = 0;
  std::string signature{};
  std::string signedData{};
  bool refused = false;  // once, which may have been bad luck; a second refusal is final

  std::string key() const { return product + "\n" + signedData; }
};

namespace receipts {

Payer presentPayer();

// Notes who orders a product, because a slow payment may go through while somebody else is logged in.
void noteOrder(const std::string& product);
void dropOrder(const std::string& product);  // call it if the latest order has failed

std::vector<Receipt> all();
Receipt keep(const Receipt& receipt);  // returns it as stored: its payer has ordered it, or else was logged in at its first report
void noteRefusal(const Receipt& receipt);
void drop(const Receipt& receipt);

}  // namespace receipts
