#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Busy.h"
#include "FPlayerStyle.h"
#include "Words.h"
#include "engine/Texture.h"

class ButtonImage;
class Json;
class PopupBase;

// The flows that belong to no single screen. Each group lives in a unit of its own.
class GameManager {
 public:
  static GameManager* getInstance();

  // The loading overlay until the activity reports that a screen of its own is done; `Busy` otherwise.
  void showLoading();
  void hideLoading();

  // Login: of whoever logs in by hand, by a link, or signs up. Where it can't be stored the player is told before `next`, with a
  // password that only the server and this device have ever seen.
  enum class Password { Typed, FromServer };
  static void keepLogin(const std::string& username, const std::string& password, Password source, Fn next);

  // AccountFlow
  static void showRegisterDialog(bool keepFacebookAccount);
  static void justRegistered();
  static void loggedInManually();
  static void loginWithGameServices(bool silent);
  static void loggedOut();
  static void showFacebookPopup(bool silent);
  static bool checkShowFacebookPopup() { return false; }
  static void returnedToSplash();
  static void checkOfflineAIKillJSON();

  // ProfileFetch
  // Asks again and again until it is there, or the account is left. It is taken also when the owner has gone.
  static void fetchProfileData(Alive::Token owner, Fn completion);
  static void fetchProfileData() { fetchProfileData({}, {}); }
  static void takeProfile(const Json& profile);  // that the server has just sent
  enum RewardKind { GoldReward, DiamondReward, SpinReward, SuperPowerReward, BoosterReward, StadiumReward, CosmeticReward };
  static RewardKind fetchDataForReward(std::string_view rewardType, int itemId);
  static void sendTags();

  // HomePrompts
  bool checkShowPopups();
  void checkLinkForGold();
  void checkShowAdvertisement();
  void reduceShowAdvertisementCount() { --adCounter; }
  static bool checkShowRateGamePopup();
  static void checkNewVersion();
  static inline double lastVersionCheckMinutes = 0;  // since the epoch; 0 = never
  static PopupBase* openMarketPopup();
  static void goldOpensMarket(ButtonImage* button);

  // Countries
  static engine::TextureRef getCountryTexture(std::string code);
  static std::array<Color, 3> getColorListFromCountry(std::string_view code);

  // GuardedCounters: numbers that memory never holds as they are
  static void setEncryptedData(std::string_view name, int value);
  static int getEncryptedData(std::string_view name);
  static void increaseEncryptedData(std::string_view name);

  // StadiumBanner
  static void loadBannerTextureFromUrl();
  static void checkRenderBannerTexture();
  static engine::TextureRef bannerTexture();

  static FPlayerStyle createStyleFromJSON(const Json& player);

  // The server's clock, in milliseconds; it runs on from what the team chat last told.
  void serverTime(double now);
  double serverTime() const;
  double getSecondsPastSinceTimestamp(double timestampMs) const { return (serverTime() - timestampMs) * .001; }

  bool popupShownAtMenu = false;  // steers the next home-page prompt
  int adCounter = 0;              // closed windows since the last advertisement
  int adThreshold = 5;            // so many bring the next one
  std::string languageCode;       // "TR"

 private:
  GameManager();
  double serverAhead_ = 0;  // of `engine::seconds`, in milliseconds
  std::optional<Busy> loading_;
};
