#include "Intro.h"

#include "account/consent/Api.h"
#include "core/Delegate.h"
#include "store/ads/Api.h"
#include "ui/Make.h"

Ref<Node> Intro::createScene() { return engine::make<Intro>(); }

// Shows the title's backdrop behind the notices, so that the screen isn't empty and the title follows without a break.
void Intro::build() { cover(content()->add<Sprite>("page/splash/bgBlue.jpg")); }

void Intro::next() {
  UserConsentManager::getInstance()->checkShowPermissionPopupAtSplash([] {
    auto* consent = UserConsentManager::getInstance();
    AdManager::getInstance()->initAdvertisement(consent->isInEurope(), consent->didUserGrantPermission());
    delegate()->page("Splash", true);
  });
}
