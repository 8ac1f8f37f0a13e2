#include "AdManager.h"

#include <optional>

#include "Api.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/Random.h"
#include "store/offers/Api.h"

namespace {

constexpr double hoursOfGrace = 168;  // a new player's first week
constexpr double minutesBetweenNativeAds = 10;
constexpr float longestInterstitial = 60;
constexpr float longestVideo = 120;

Stored<bool> adsRemoved() { return Stored<bool>(Of::Account, "REMOVE_ADS", false, Key::Scrambled); }

int matchPlacement() { return engine::roll(3) == 0 ? 1 : 5; }

struct Interruption {
  MusicHush hush;
  Busy overlay{0};
};

}  // namespace

AdManager* AdManager::getInstance() {
  static auto* instance = new AdManager;
  return instance;
}

void AdManager::init() {
  const double hour = engine::wholeEpochHours();
  Stored<bool> known("startedPlayingDateKnown");
  Stored<double> started("startedPlayingDate", hour);
  if (!known || started > hour) {  // a start in the future: the clock was wrong on the first day
    StoreTogether together;
    started = hour;
    known = true;
  }
  extremeAllowed_ = engine::hoursSince(started) > hoursOfGrace;
}

void AdManager::initAdvertisement(bool inEurope, bool consentGranted) {
  Bridge::getInstance()->initAdvertisement(inEurope, consentGranted);
}

bool AdManager::wouldShow(bool rewarded) const { return !delegate()->offline && (rewarded || !isPurchasedRemoveAds()); }

void AdManager::showAdvertisement(bool rewarded, Fn done) {
  clearCallback();
  dismissed_ = std::move(done);
  watchdog_ = engine::after(engine::page()->alive, rewarded ? longestVideo : longestInterstitial, [this] { endRequest(); });
  if (wouldShow(rewarded))
    Bridge::getInstance()->showAdvertisement(rewarded);
  else
    advertisementDismissed();
}

void AdManager::advertisementDismissed() {
  engine::post([this] { endRequest(); });
}

void AdManager::endRequest() {
  watchdog_.stop();
  engine::fire(std::exchange(dismissed_, {}));
}

void AdManager::clearCallback() {
  watchdog_.stop();
  dismissed_ = {};
}

bool AdManager::canShowExtremeAds() const { return wouldShow(false) && extremeAllowed_ && !OfferManager::getInstance()->hasSpent(); }

bool AdManager::takeNativeTurn(double& lastMinute) {
  if (delegate()->nativeAdsDisabled || !canShowExtremeAds()) return false;
  if (engine::minutesSince(lastMinute) <= minutesBetweenNativeAds) return false;
  lastMinute = engine::wholeEpochMinutes();
  return true;
}

bool AdManager::checkShowNativeAdGameStart() {
  if (!takeNativeTurn(lastAtGameStart_)) return false;
  Bridge::getInstance()->showNativeAd(matchPlacement());
  return true;
}

bool AdManager::checkShowNativeAdGameEnd() {
  if (!takeNativeTurn(lastAtGameEnd_)) return false;
  Bridge::getInstance()->showNativeAd(matchPlacement());
  return true;
}

bool AdManager::checkShowNativeAdMenu() {
  constexpr int menuPlacements = 8;
  if (!takeNativeTurn(lastAtMenu_)) return false;
  Bridge::getInstance()->showNativeAd(engine::roll(menuPlacements));
  return true;
}

void AdManager::showOfferwall() {
  GameManager::getInstance()->showLoading();
  Bridge::getInstance()->showOfferwall();
}

void AdManager::offerwallCallback(bool, int, const std::string&) { GameManager::getInstance()->hideLoading(); }

bool AdManager::isPurchasedRemoveAds() const { return adsRemoved(); }

void AdManager::setPurchasedRemoveAds() {
  if (!adsRemoved()) adsRemoved() = true;
}

void adBreak(Alive::Token owner, bool rewarded, Fn then) {
  auto* ads = AdManager::getInstance();
  // The callback owns it, so a page change, which drops the callback, also gives back the music and the screen.
  auto interruption = std::make_shared<std::optional<Interruption>>();
  if (ads->wouldShow(rewarded)) interruption->emplace();
  ads->showAdvertisement(rewarded, [=] {
    const bool watched = rewarded && *interruption;
    // Asks for the profile first: unlike the claim that follows, it is requested again if the connection has died during the video.
    if (watched) ask(owner, command::profile, {}, [then](const Reply&) { engine::fire(then); }, {.overlay = true});
    interruption->reset();
    if (!watched && owner) engine::fire(then);
  });
}
