#include "ComeBacks.h"

#include <array>

#include "Commands.h"
#include "NotificationManager.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "core/Stored.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "progress/wheel/Api.h"
#include "store/boosters/Api.h"
#include "store/money/Api.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

enum ComeBackType { doubleGoldBonus = 1, fullStadiumBonus, specialSpinBonus };
struct ComeBack {
  ComeBackType type;
  int days;
};
constexpr std::array<ComeBack, 3> comeBacks{{{doubleGoldBonus, 3}, {fullStadiumBonus, 6}, {specialSpinBonus, 10}}};

// Stored for each bonus. If one is `askedFor` and taken, it was granted, but the player hasn't been told yet.
enum ComeBackClaim { noClaim, due, askedFor };

Stored<bool> comeBackKnown() { return Stored<bool>(Of::Account, "comeBackStatus_known1"); }
Stored<bool> comeBackTaken(int type) { return Stored<bool>(Of::Account, sformat("comeBackStatus_%i_earned", type)); }
Stored<int> comeBackClaim(int type) { return Stored<int>(Of::Account, sformat("comeBackStatus_%i_claim", type), noClaim); }
std::string comeBackName(int type) { return sformat("comeBack%i", type); }

void storeComeBackStatus(const Json& status) {
  StoreTogether together;
  for (const auto [type, days] : comeBacks) {
    const bool taken = status.flag(comeBackName(type));
    comeBackTaken(type) = taken;
    if (taken && comeBackClaim(type) == due) comeBackClaim(type).erase();  // it was taken on another device
    if (!taken && comeBackClaim(type) == askedFor) comeBackClaim(type) = due;
  }
  comeBackKnown() = true;
}

std::string comeBackReminder(ComeBackType type, const std::string& stadiumPrice) {
  if (type == doubleGoldBonus) return tr("SPECIAL FOR YOU: Earn double gold for 24 hours!");
  if (type == specialSpinBonus)
    return engine::roll(2) ? tr("SPECIAL FOR YOU: Special wheel is free just for you only for once! Come and get your reward!")
                           : tr("SPECIAL FOR YOU: Spin the special wheel for free now!");
  if (LocalizationManager::getInstance()->turkish)
    return sformat("SANA ÖZEL - Şimdi oyuna gir, %s değerinde %s ücretsiz senin olsun!", stadiumPrice, tr("Full Stadium"));
  return tr("ONLY FOR YOU - Play now and earn %s worth %s for free!", tr("Full Stadium"), stadiumPrice);
}

void showComeBack(int type) {
  Bridge::getInstance()->reportGAIEvent("comeBackEarned", to_string(type), "");
  if (type == specialSpinBonus) return PopupFortuneWheel::spinSpecialWheelForFree();
  SpecialProductManager::getInstance()->getSpecialProductData(true);
  sound("dramaticBonus.wav");
  const std::string bonus = type == doubleGoldBonus ? tr("2x Gold") : tr("Full Stadium");
  DialogSimpleAlert::show(tr("Congratulations"), tr("%s is now activated for your account.", bonus));
}

// Only on the home page: never over a match.
void showComeBacksSoon() {
  engine::after(engine::page()->alive, .5f, [] {
    if (delegate()->pageState != pages::Modes || delegate()->offline) return;
    for (const auto [type, days] : comeBacks) {
      if (!comeBackTaken(type) || comeBackClaim(type) != askedFor) continue;
      StoreTogether together;
      comeBackClaim(type).erase();
      showComeBack(type);
    }
  });
}

}  // namespace

ComeBacks& ComeBacks::get() {
  static auto* instance = new ComeBacks;
  return *instance;
}

void ComeBacks::cameBackAfter(double daysAway) {
  settled_ = false;  // the last login's answers may never come
  StoreTogether together;
  for (const auto [type, days] : comeBacks)
    if (daysAway >= days && !comeBackTaken(type) && comeBackClaim(type) == noClaim) comeBackClaim(type) = due;
}

void ComeBacks::homePageBuilt() {
  if (delegate()->offline) return;
  showComeBacksSoon();
  askForThoseDue();
}

void ComeBacks::askForThoseDue() {
  if (settled_ || delegate()->offline) return;
  const std::string price = IAPManager::getProductPrice(IAPManager::getDiamondPacketId(2, 0));
  if (price.size() < 3) {  // the store's prices are still loading
    engine::after(engine::page()->alive, 1, [this] { askForThoseDue(); });
    return;
  }
  if (!comeBackKnown()) return fetchStatus();

  constexpr const char* reminders = "ComeBackNotifications";
  auto* notices = NotificationManager::getInstance();
  settled_ = true;
  notices->unscheduleNotification(reminders);
  for (const auto [type, days] : comeBacks) {
    if (comeBackTaken(type)) continue;
    if (comeBackClaim(type) == due)
      comeBackEarned(type);
    else
      notices->scheduleNotification(reminders, comeBackReminder(type, price), days * 24 * 60, true);
  }
}

void ComeBacks::fetchStatus() {
  ask(account, command::bonusStatus, {}, [this, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
    if (!reply.ok) return;
    storeComeBackStatus(reply.result);
    if (page) homePageBuilt();
  });
}

// Stores that the bonus was asked for. If no answer comes, the next home page asks the server whether it was granted.
void ComeBacks::comeBackEarned(int type) {
  FortuneWheelButton::doNotShowPopupAtMenu();
  {
    StoreTogether together;
    comeBackClaim(type) = askedFor;
    comeBackKnown() = false;
  }
  auto answered = [this, type](const Reply& reply) {
    if (reply.ok) {
      comeBackTaken(type) = true;
      return showComeBacksSoon();
    }
    if (!undecided(reply)) comeBackClaim(type) = due;
    settled_ = false;
  };
  ask(account, command::linkForGold, {{"action_v2", comeBackName(type)}}, answered, {.spends = true, .anyStatus = true});
}
