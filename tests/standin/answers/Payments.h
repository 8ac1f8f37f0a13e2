// Gold for diamonds, and the receipts of the test store.
#pragma once

#include <map>
#include <string>

#include "standin/Subject.h"

namespace standin {

class Payments : public Subject {
 public:
  explicit Payments(World& world);
  void keep(Archive& archive) override;

  // Fires once for each receipt. Diamonds are credited already; the subject that sells another product grants it, and may add to `result`.
  engine::Signal<Player&, const std::string& /*product*/, Body& /*result*/> paid;

 private:
  Json configured(const std::string& key) const;
  Answer buyGold(const Call& call);
  Answer takeReceipt(const Call& call);

  std::map<std::string, int> payers_;  // by signed data
};

}  // namespace standin
