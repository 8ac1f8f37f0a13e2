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
  bool refused = false;  // once: it may have been the moment's fault

  std::string key() const { return product + "\n" + signedData; }
};

namespace receipts {

Payer presentPayer();

// Who pays is known when a product is ordered: a slow payment may go through while somebody else is logged in.
void noteOrder(const std::string& product);
void dropOrder(const std::string& product);  // the latest has come to nothing

std::vector<Receipt> all();
Receipt keep(const Receipt& receipt);  // as it is kept: with whoever ordered it, or had it reported first
void noteRefusal(const Receipt& receipt);
void drop(const Receipt& receipt);

}  // namespace receipts
