// The three bonuses for a player who returns after days away, each granted once.
#include <array>
#include <set>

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
#include "progress/Api.h"
#include "store/Api.h"
#include "ui/DialogSimpleAlert.h"

namespace {

enum ComeBackType { doubleGoldBonus = 1, fullStadiumBonus, specialSpinBonus };
struct ComeBack {
  ComeBackType type;
  int days;
};
constexpr std::array<ComeBack, 3> comeBacks{{{doubleGoldBonus, 3}, {fullStadiumBonus, 6}, {specialSpinBonus, 10}}};

Stored<bool> comeBackKnown() { return Stored<bool>("comeBackStatus_known1"); }
Stored<bool> comeBackTaken(int type) { return Stored<bool>(sformat("comeBackStatus_%i_earned", type)); }
std::string comeBackName(int type) { return sformat("comeBack%i", type); }

void storeComeBackStatus(const Json& status) {
  StoreTogether together;
  for (const auto [type, days] : comeBacks) comeBackTaken(type) = status.flag(comeBackName(type));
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

// Bonuses that the player has not been shown yet. They outlast a page change, and an answer that is lost.
std::set<int> comeBacksInDoubt;
std::set<int> comeBacksToShow;

void comeBackGranted(int type) {
  comeBackTaken(type) = true;
  comeBacksToShow.insert(type);
  Bridge::getInstance()->reportGAIEvent("comeBackEarned", to_string(type), "");
  if (type != specialSpinBonus) SpecialProductManager::getInstance()->getSpecialProductData(true);
}

void showComeBack(int type) {
  if (type == specialSpinBonus) return PopupFortuneWheel::spinSpecialWheelForFree();
  sound("dramaticBonus.wav");
  const std::string bonus = type == doubleGoldBonus ? tr("2x Gold") : tr("Full Stadium");
  DialogSimpleAlert::show(tr("Congratulations"), tr("%s is now activated for your account.", bonus));
}

// Only on the home page: never over a match.
void showComeBacksSoon() {
  if (comeBacksToShow.empty()) return;
  engine::after(engine::page()->alive, .5f, [] {
    if (delegate()->pageState != pages::Modes) return;
    for (int type : std::exchange(comeBacksToShow, {})) showComeBack(type);
  });
}

}  // namespace

void NotificationManager::setComeBackNotifications() {
  showComeBacksSoon();
  if (comeBackNotificationsSet || delegate()->offline) return;
  const std::string price = IAPManager::getProductPrice(IAPManager::getDiamondPacketId(2, 0));
  if (price.size() < 3) {  // the store's prices are still loading
    engine::after(engine::page()->alive, 1, [this] { setComeBackNotifications(); });
    return;
  }
  if (!comeBackKnown()) {
    ask(account, command::bonusStatus, {}, [this, page = Alive::Token(engine::page()->alive)](const Reply& reply) {
      if (!reply.ok) return;
      storeComeBackStatus(reply.result);
      for (int type : std::exchange(comeBacksInDoubt, {}))
        if (comeBackTaken(type)) comeBackGranted(type);
      if (page) setComeBackNotifications();
    });
    return;
  }

  constexpr const char* reminders = "ComeBackNotifications";
  comeBackNotificationsSet = true;
  unscheduleNotification(reminders);
  for (const auto [type, days] : comeBacks) {
    if (comeBackTaken(type)) continue;
    if (daysSinceLastLogin >= days)
      comeBackEarned(type);
    else
      scheduleNotification(reminders, comeBackReminder(type, price), days * 24 * 60, true);
  }
}

void NotificationManager::comeBackEarned(int type) {
  FortuneWheelButton::doNotShowPopupAtMenu();
  auto answered = [this, type](const Reply& reply) {
    if (reply.silent || Json::parse(reply.bytes).text("status", "ok") != "ok") {
      // Only the server knows whether it has been granted: the next home page asks.
      comeBackKnown() = false;
      if (reply.silent) comeBacksInDoubt.insert(type);
      comeBackNotificationsSet = false;
      return;
    }
    comeBackGranted(type);
    showComeBacksSoon();
  };
  ask(account, command::linkForGold, {{"action_v2", comeBackName(type)}}, answered, {.spends = true, .raw = true});
}

void NotificationManager::putAccountAside() {
  comeBackNotificationsSet = false;
  comeBacksInDoubt.clear();
  comeBacksToShow.clear();
  daysSinceLastLogin = 0;
  std::lock_guard hold(tokenMutex);
  pendingPushes.clear();
}

void NotificationManager::eraseAccount() {
  unscheduleAllNotifications();
  StoreTogether together;
  comeBackKnown().erase();
  for (const auto [type, days] : comeBacks) comeBackTaken(type).erase();
}
