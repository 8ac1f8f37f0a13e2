#include "LoginResult.h"

#include "core/Delegate.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "progress/wheel/Api.h"
#include "social/news/Api.h"
#include "store/catalogue/Api.h"

namespace {

void takeCountry(const std::string& country) {
  if (country.empty()) return;
  UserSettings::getInstance()->setCountry(country);
  UserSettings::getInstance()->serverCountry = country;
  Stored<std::string> last("currentCountry", "", Key::Scrambled);
  if (last.get() == country) return;
  if (!last.get().empty()) QXAssetManager::getInstance()->countryChanged();
  last = country;
}

void takeReminder(const Json& result) {
  constexpr const char* key = "DiscountNotification";
  auto* notices = NotificationManager::getInstance();
  notices->unscheduleNotification(key);
  if (!result.has("secondsForDiscountNotification")) return;
  const int minutes = result.number("secondsForDiscountNotification") / 60 + engine::roll(120);
  notices->scheduleNotification(key, tr("Would you like to check this week's items at discount?"), minutes, true);
}

}  // namespace

void takeLoginResult(const Json& result) {
  auto* d = delegate();
  takeCountry(result.text("serverCountry"));
  if (d->pendingMatchRequestUser.empty() && result.number("spinRight") > 0) FortuneWheelButton::showPopupAtMenu();
  d->debugBall = result.flag("debugball");
  d->debugHead = result.flag("debughead");

  const int feast = result.number("kurbanBundleRemainingTime");
  d->specialBundleEndTime = engine::wholeEpochSeconds() + feast;
  d->specialBundleActive = feast > 0;
  Stored<bool>("specialThemeActive") = feast > 0;

  NotificationManager::daysSinceLastLogin(d->justLoggedIn ? 0 : result.number("daysSinceLastLogin"));
  takeReminder(result);
  if (result.has("usernameChangePrice")) d->numbers["usernameChangePrice"] = result.number("usernameChangePrice");
  if (result.has("usernameChangeCurrency")) d->numbers["usernameChangeGold"] = result.text("usernameChangeCurrency") == "gold";
}
