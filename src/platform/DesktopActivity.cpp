#include <SDL_misc.h>

#include "Activity.h"
#include "Device.h"
#include "engine/Clock.h"

namespace platform {

// A desktop has no store, sign-ins or advertisements. Raises the event that ends each such request, because the game waits for it.
void answerAsDesktop() {
  auto ends = [](std::string method, auto raise) {
    activity().answer(std::move(method), [raise](const Call& call) -> Value {
      raise(call);
      return {};
    });
  };
  ends("purchase", [](const Call& c) { activity().raise("purchaseConcluded", std::get<std::string>(c.args.at(0)), 0, "", ""); });
  ends("restorePurchases", [](const Call&) { activity().raise("purchaseConcluded", "", -1, "", ""); });
  ends("connectToFacebook", [](const Call&) { activity().raise("connectedToFacebook", false, "", "", "", ""); });
  ends("loginToGameServices", [](const Call&) { activity().raise("loggedOutCallback"); });
  ends("showOfferwall", [](const Call&) { activity().raise("offerwallCallback", false, 0, ""); });
  ends("shareScreenshot", [](const Call&) { activity().raise("sharePhotoDone"); });
  ends("showAdvertisement", [](const Call&) {
    static engine::Alive always;
    engine::after(always, 1, [] { activity().raise("advertisementDismissed"); });
  });
  activity().answer("getCountryCode", [](const Call&) -> Value { return deviceCountry(); });
  activity().answer("openURL", [](const Call& c) -> Value { return int(SDL_OpenURL(std::get<std::string>(c.args.at(0)).c_str()) == 0); });
}

}  // namespace platform
