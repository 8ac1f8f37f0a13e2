// Whose turn it is to greet the player on the home page, and what else `GameManager` shows now and then.

#include "HomePrompts.h"
#include "PopupNewVersion.h"
#include "account/settings/Api.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/Version.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "progress/events/Api.h"
#include "progress/wheel/Api.h"
#include "store/ads/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/seasonal/Api.h"
#include "ui/ButtonImage.h"

bool HomePrompts::show(bool& popupShown) const {
  const bool shownBefore = popupShown;
  const bool offered = offer();
  const bool bundleOffered = bundleOffer();
  const bool wheel = wheelWillOpen();
  popupShown = offered || bundleOffered || (!wheel && specialBundle());
  if (popupShown || wheel) return true;
  popupShown = !shownBefore && campaign();  // a campaign waits for a visit that follows one without a popup
  return popupShown || nativeAd();
}

bool GameManager::checkShowPopups() {
  checkLinkForGold();
  const HomePrompts prompts{.offer = [] { return OfferManager::getInstance()->checkShowOffer(); },
                            .bundleOffer = [] { return BundleOfferManager::getInstance()->checkShowOffer(); },
                            .wheelWillOpen = FortuneWheelButton::willShowPopupAtMenu,
                            .specialBundle = PopupSpecialBundle::checkShowPopup,
                            .campaign = [] { return EventManager::getInstance()->checkShowCampaign() || checkShowFacebookPopup(); },
                            .nativeAd = [] { return AdManager::getInstance()->checkShowNativeAdMenu(); }};
  return prompts.show(popupShownAtMenu);
}

void GameManager::checkLinkForGold() {
  constexpr double readingTime = 30;  // seconds from the tap on the link
  static Alive::Token asked;          // whose answer is on its way
  Stored<double> earned(Of::Account, "linkForGoldEarnTime");
  if (earned <= 0 || asked) return;
  if (engine::secondsSince(earned - readingTime) <= readingTime) {
    engine::after(engine::page()->alive, 32, [this] { checkLinkForGold(); });
    return;
  }
  asked = account;
  ask(account, command::linkForGold, {{"action_v2", "linkForGold"}},
      [earned](const Reply& reply) mutable {
        asked = {};
        if (reply.silent) return;
        earned = 0;
        fetchProfileData();
      },
      {.spends = true, .raw = true});
}

void GameManager::checkShowAdvertisement() {
  if (AdManager::getInstance()->isPurchasedRemoveAds()) return;
  ++adCounter;
  if (adCounter < adThreshold) return;
  adCounter = 0;
  adThreshold = 4 + engine::roll(2);
  adBreak(engine::page()->alive, false, {});
}

bool GameManager::checkShowRateGamePopup() {
  constexpr int winsBeforeAsking = 3;
  constexpr double pause = 7 * 24;  // hours
  if (Stored<int>(Of::Account, "winCountForShowRate", 0, Key::Scrambled) != winsBeforeAsking || Stored<bool>("isGameRated")) return false;
  Stored<double> last("lastRateShowTimeHours");
  if (engine::hoursSince(last) <= pause) return false;
  openRateGame();
  last = engine::wholeEpochHours();
  return true;
}

void GameManager::checkNewVersion() {
  constexpr double pause = 5;  // minutes
  if (delegate()->offline || engine::minutesSince(lastVersionCheckMinutes) <= pause) return;
  lastVersionCheckMinutes = engine::wholeEpochMinutes();
  const Body installed{{"version", gameVersion}, {"versionCode", gameVersionCode}, {"deviceType", delegate()->platformName}};
  ask(engine::page()->alive, command::newVersion, installed, [](const Reply& reply) {
    const std::string url = reply.result.text("url");
    if (!reply.ok || url.empty()) return;
    lastVersionCheckMinutes = 0;
    openPopup<PopupNewVersion>(url);
  });
}

PopupBase* GameManager::openMarketPopup() { return openMarket(); }

void GameManager::goldOpensMarket(ButtonImage* button) {
  if (delegate()->offline)
    button->disable();
  else
    button->onTap([](ButtonImage*) { openMarketPopup(); });
}
