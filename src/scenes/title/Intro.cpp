#include "Intro.h"

#include "account/consent/Api.h"
#include "core/Delegate.h"
#include "store/ads/Api.h"
#include "ui/Make.h"

Ref<Node> Intro::createScene() { return engine::make<Intro>(); }

// The title's backdrop, so that the notices do not stand before nothing and the title grows out of it.
void Intro::build() { cover(content()->add<Sprite>("page/splash/bgBlue.jpg")); }

void Intro::next() {
  UserConsentManager::getInstance()->checkShowPermissionPopupAtSplash([] {
    auto* consent = UserConsentManager::getInstance();
    AdManager::getInstance()->initAdvertisement(consent->isInEurope(), consent->didUserGrantPermission());
    delegate()->page("Splash", true);
  });
}
