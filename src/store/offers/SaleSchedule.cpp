#include "SaleSchedule.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/Stored.h"
#include "engine/Random.h"
#include "store/money/IAPManager.h"

namespace {

using engine::roll;

constexpr std::array offerPackets{2, 3, 5, 6, 7};  // the store's packets from the second on
constexpr int minutesADay = 24 * 60;
constexpr int longestSaleDelay = 10 * minutesADay;
constexpr int lastOfferAsFresh = 5;
constexpr int littleGold = 50'000;

int largePacket() { return 5 + roll(3); }
int smallPacket() { return 2 + roll(2); }

void makeFlash(SaleSchedule& sale) {
  sale.type = SaleType::flash;
  sale.length = 180;
}

void makeTimed(SaleSchedule& sale) {
  sale.type = SaleType::timed;
  sale.length = 3600 * (3 + roll(16));
}

int drawForFresh(SaleSchedule& sale, int before) {
  const int days = before < 3 ? 1 : 2;
  const int minutes = before == 0 ? 25 + roll(11) : days * minutesADay - 120 + roll(241);
  if (before == lastOfferAsFresh) {
    sale.userType = sale.hasSpent ? UserType::paying : UserType::unpaid;
    sale.count = sale.hasSpent ? 0 : 10;
  }
  makeTimed(sale);
  return minutes;
}

int drawForUnpaid(SaleSchedule& sale, int before, int gold) {
  const int minutes = before == 0 ? roll(5 * minutesADay) : 4 * minutesADay + roll(6 * minutesADay);
  if (roll(2) == 0) {
    sale.packet = largePacket();
    makeFlash(sale);
  } else {
    sale.packet = gold <= littleGold && roll(2) == 1 ? smallPacket() : largePacket();
    makeTimed(sale);
  }
  return minutes;
}

int drawForPaying(SaleSchedule& sale, int before) {
  const int minutes = 180 + roll(6 * minutesADay);
  sale.packet = before == 0 ? 5 : largePacket();
  if (roll(4) != 0)
    makeFlash(sale);
  else
    makeTimed(sale);
  return minutes;
}

int drawForUser(SaleSchedule& sale, int gold) {
  const int before = sale.count++;
  if (sale.userType == UserType::fresh) return drawForFresh(sale, before);
  if (sale.userType == UserType::unpaid) return drawForUnpaid(sale, before, gold);
  return drawForPaying(sale, before);
}

template <class Schedule, class Visit>
void visitSaleKeys(Schedule& sale, Visit visit) {
  visit("userType", sale.userType);
  visit("userDidSpendMoney", sale.hasSpent);
  visit("userDidSpendMoneyKnown", sale.spendingKnown);
  visit("offer_COUNT", sale.count);
  visit("offer_DEFINED", sale.defined);
  visit("offer_SHOWTIME", sale.showMinute);
  visit("offer_PACKET", sale.packet);
  visit("offer_TYPE", sale.type);
  visit("offer_LENGTH", sale.length);
  visit("offer_ACTIVE", sale.active);
  visit("offerStartTimeSeconds", sale.start);
  visit("offerTimeLengthSeconds", sale.runLength);
}

template <class T>
using StoredAs = std::conditional_t<std::is_enum_v<T>, int, T>;

}  // namespace

SaleSchedule SaleSchedule::stored() {
  SaleSchedule sale;
  visitSaleKeys(sale, []<class T>(const char* key, T& field) { field = T(Stored<StoredAs<T>>(Of::Account, key).get()); });
  return sale;
}

void SaleSchedule::store() const {
  StoreTogether together;
  visitSaleKeys(*this, []<class T>(const char* key, const T& field) { Stored<StoredAs<T>>{Of::Account, key} = StoredAs<T>(field); });
}

// A clock that was set back far must neither keep a sale running nor hold the next one off for good.
SaleSchedule::Step SaleSchedule::next(double now) const {
  if (!spendingKnown) return Step::askServer;
  if (active) return std::abs(now - start) > runLength ? Step::end : Step::showCorner;
  const double minute = std::floor(now / 60);
  if (!defined || showMinute - minute > longestSaleDelay) return Step::draw;
  return minute > showMinute ? Step::show : Step::wait;
}

int SaleSchedule::draw(double now, int gold) {
  const int minutes = drawForUser(*this, gold);
  defined = true;
  showMinute = std::floor(now / 60) + minutes;
  return minutes;
}

void SaleSchedule::begin(double now) {
  defined = false;
  active = true;
  start = now;
  runLength = length;
}

double SaleSchedule::secondsLeft(double now) const { return runLength - std::max(0., now - start); }

bool SaleSchedule::sells(const std::string& product) const {
  return active && product == IAPManager::getDiamondPacketId(storeIndexOf(packet), 1);
}

bool SaleSchedule::notePayment() {
  if (hasSpent) return false;
  hasSpent = spendingKnown = true;
  if (userType != UserType::unpaid) return false;
  userType = UserType::paying;
  count = 0;
  return true;
}

void SaleSchedule::noteOfferBought() {
  active = false;
  const auto bought = std::ranges::find(offerPackets, packet);
  if (userType == UserType::fresh && bought < offerPackets.end() - 1) packet = bought[1];
}

int storeIndexOf(int offerPacket) {
  const auto found = std::find(offerPackets.begin(), offerPackets.end() - 1, offerPacket);  // any other number means the largest packet
  return int(found - offerPackets.begin()) + 1;
}
