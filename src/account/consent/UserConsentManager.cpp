#include "UserConsentManager.h"

#include <algorithm>
#include <string_view>

#include "PopupUserConsent.h"
#include "core/Bridge.h"
#include "core/Stored.h"

namespace {

enum { Open, Denied, Granted };
Stored<int> answer() { return Stored<int>("consentState", Open); }

constexpr std::string_view european[] = {"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE",
                                         "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB"};

}  // namespace

UserConsentManager* UserConsentManager::getInstance() {
  static auto* instance = new UserConsentManager;
  return instance;
}

void UserConsentManager::init() {
  decided = answer() > Open;
  granted = answer() > Denied;
}

void UserConsentManager::setPermissionState(bool grant) {
  decided = true;
  granted = grant;
  answer() = grant ? Granted : Denied;
}

bool UserConsentManager::isInEurope() const {
  return std::ranges::find(european, Bridge::getInstance()->getCountryCode()) != std::end(european);
}

void UserConsentManager::checkShowPermissionPopupAtSplash(Fn next) {
  if (!decided && isInEurope()) return showPermissionPopup(std::move(next));
  if (!decided) setPermissionState(true);
  next();
}

void UserConsentManager::showPermissionPopup(Fn next) {
  openPopup<PopupUserConsent>(PopupUserConsent::Terms)->onClose([next = std::move(next)] {
    openPopup<PopupUserConsent>(PopupUserConsent::Consent)->onClose(next);
  });
}
