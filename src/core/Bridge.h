#pragma once

#include <map>
#include <string>

// The calls into the phone's activity. One that it does not know does nothing and gives 0, false or "".
class Bridge {
 public:
  static Bridge* getInstance();

  int getConnectionType();
  void connectToFacebook(int reason);
  void reportGAIPageView(const std::string& name);
  void reportGAIEvent(const std::string& category, const std::string& action, const std::string& label);

  void loadProductsIAP();
  void checkUnfinishedTransactions();
  void finishTransactions();
  void purchase(const std::string& productId);
  void restorePurchases();
  void sendAdjustData();
  std::string getProductPrice(const std::string& productId);
  float getProductPriceNumber(const std::string& productId);
  std::string getProductPriceWithDiscount(const std::string& productId, float factor);  // the struck-out price: `factor` times the real one

  void loginToGameServices();
  void reportAchievement(const std::string& id);
  void reportScoreTaraftar(int fans);
  void showLeaderboardTaraftar();
  void showAchievements();
  void shareScreenshot(int type, const std::string& text, const std::string& picturePath);
  void invite(int type, const std::string& link);

  void initAdvertisement(bool inEurope, bool consentGranted);
  void showAdvertisement(bool rewarded);
  void showNativeAd(int placement);
  void preventNativeAd();
  void showOfferwall();

  void sendOneSignalTags(const std::map<std::string, std::string>& tags);
  void sendOneSignalTag(const std::string& key, const std::string& value);
  void hideNavigation();
  std::string getCountryCode();
  bool isLowEndAndroidDevice();
  bool shouldUseNewAudioEngine();
  bool isIPhoneX() { return false; }
  void promoteOrvelTapped();
};
