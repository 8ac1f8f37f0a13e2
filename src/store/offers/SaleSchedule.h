// Plans which diamond packet is discounted, and when. Times are seconds since the epoch.
#pragma once

#include <string>

enum class UserType { unpaid, fresh, paying };  // fresh: signed up on this device, up to the sixth offer
enum class SaleType { flash = 1, timed = 2, reopened = 3 };

struct SaleSchedule {
  enum class Step { wait, askServer, draw, show, showCorner, end };

  static SaleSchedule stored();
  void store() const;

  Step next(double now) const;
  int draw(double now, int gold);  // the next offer; returns the minutes until it is due
  void begin(double now);          // a timed sale
  double secondsLeft(double now) const;
  bool sells(const std::string& product) const;  // in the timed sale that runs
  bool notePayment();                            // true: the player is of another type now, and needs another offer
  void noteOfferBought();

  UserType userType = UserType::unpaid;
  bool hasSpent = false;
  bool spendingKnown = false;
  int count = 0;  // of offers drawn for this type

  // The offer that was drawn last
  bool defined = false;
  double showMinute = 0;  // since the epoch
  int packet = 0;         // 2, 3, 5, 6 or 7
  SaleType type = SaleType::timed;
  int length = 0;

  // The timed sale that runs
  bool active = false;
  double start = 0;
  int runLength = 0;
};

int storeIndexOf(int offerPacket);
