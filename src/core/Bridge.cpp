#include "Bridge.h"

#include "LocalizationManager.h"
#include "Stored.h"
#include "Words.h"
#include "platform/Activity.h"

using platform::activity;

Bridge* Bridge::getInstance() {
  static auto* instance = new Bridge;
  return instance;
}

int Bridge::getConnectionType() { return activity().call<int>("getConnectionType"); }
void Bridge::connectToFacebook(int reason) { activity().call("connectToFacebook", reason); }
void Bridge::reportGAIPageView(const std::string& name) { activity().call("reportGAIPageView", name); }
void Bridge::reportGAIEvent(const std::string& category, const std::string& action, const std::string& label) {
  activity().call("reportGAIEvent", category, action.empty() ? "action" : action, label);
}

void Bridge::loadProductsIAP() { activity().call("connectIAP_Bridge"); }
void Bridge::checkUnfinishedTransactions() { activity().call("checkUnfinishedTransactions"); }
void Bridge::finishTransactions() { activity().call("finishTransactions"); }
void Bridge::purchase(const std::string& productId) { activity().call("purchase", productId); }
void Bridge::restorePurchases() { activity().call("restorePurchases"); }
void Bridge::sendAdjustData() { activity().call("sendAdjustData"); }
std::string Bridge::getProductPrice(const std::string& productId) { return activity().call<std::string>("getProductPrice", productId); }
float Bridge::getProductPriceNumber(const std::string& productId) { return activity().call<float>("getProductPriceNumber", productId); }
std::string Bridge::getProductPriceWithDiscount(const std::string& productId, float factor) {
  return activity().call<std::string>("getProductPriceWithDiscount", productId, int(factor * 100));
}

void Bridge::loginToGameServices() { activity().call("loginToGameServices"); }
void Bridge::reportAchievement(const std::string& id) { activity().call("reportAchievement", id); }
void Bridge::reportScoreTaraftar(int fans) { activity().call("reportScoreTaraftar", fans); }
void Bridge::showLeaderboardTaraftar() { activity().call("showLeaderboardTaraftar"); }
void Bridge::showAchievements() { activity().call("showAchievements"); }
void Bridge::shareScreenshot(int type, const std::string& text, const std::string& picturePath) {
  activity().call("shareScreenshot", type, text, picturePath);
}

namespace {

const char* invitationText(int type) {
  constexpr int toOnePerson = 1;
  const bool turkish = LocalizationManager::getInstance()->turkish;
  if (type == toOnePerson)
    return turkish ? "Online Vorbel oyununda benimle kapışmaya var mısın? İndir, beraber oynayalım: %s"
                   : "Play a game with me in Online Brisko. Download now: %s";
  return turkish ? "Online Vorbel oyununda zorlu rakiplerle mücadele ediyorum. İndir, beraber oynayalım: %s #OnlineVorbel #Vorbel"
                 : "I am playing Online Brisko with real players. Download now: %s #OnlineBrisko #Brisko";
}

}  // namespace

void Bridge::invite(int type, const std::string& link) { activity().call("invite", type, tr(invitationText(type), link), link); }

void Bridge::initAdvertisement(bool inEurope, bool consentGranted) {
  activity().call("initAdvertisement", int(inEurope), int(consentGranted));
}
void Bridge::showAdvertisement(bool rewarded) { activity().call("showAdvertisement", int(rewarded)); }
void Bridge::showNativeAd(int placement) { activity().call("showNativeAd", placement); }
void Bridge::preventNativeAd() { activity().call("preventNativeAd"); }
void Bridge::showOfferwall() { activity().call("showOfferwall"); }

void Bridge::sendOneSignalTags(const std::map<std::string, std::string>& tags) {
  std::string keys, values;
  for (const auto& [key, value] : tags) {
    const char* comma = keys.empty() ? "" : ",";
    keys += comma + key;
    values += comma + value;
  }
  activity().call("sendTags", keys, values);
}

void Bridge::sendOneSignalTag(const std::string& key, const std::string& value) { activity().call("sendTag", key, value); }
void Bridge::hideNavigation() { activity().call("hideNavigation_Bridge"); }
std::string Bridge::getCountryCode() { return activity().call<std::string>("getCountryCode"); }
bool Bridge::isLowEndAndroidDevice() { return activity().call<std::string>("isLowEndAndroidDevice") == "true"; }
bool Bridge::shouldUseNewAudioEngine() { return activity().call<std::string>("shouldUseNewAudioEngine") == "true"; }
void Bridge::promoteOrvelTapped() { platform::openUrl(Stored<std::string>("siblingGameUrl").get()); }
