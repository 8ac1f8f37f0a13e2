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

  // Shows the loading overlay until the activity reports that its own screen is done. For all else there is `Busy`.
  void showLoading();
  void hideLoading();

  // Login: stores the login of a player who logs in by hand, by a link, or signs up. If that fails, tells the player before `next`, and
  // shows him a password that he has never seen.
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
  // Asks until the profile comes or the account is left. Takes it over even if the owner has gone.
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

  // GuardedCounters: counters that are scrambled in memory, so that cheats can't find them
  static void setEncryptedData(std::string_view name, int value);
  static int getEncryptedData(std::string_view name);
  static void increaseEncryptedData(std::string_view name);

  // StadiumBanner
  static void loadBannerTextureFromUrl();
  static void checkRenderBannerTexture();
  static engine::TextureRef bannerTexture();

  static FPlayerStyle createStyleFromJSON(const Json& player);

  // The server's clock in milliseconds. The team chat sets it, and it runs on from there.
  void serverTime(double now);
  double serverTime() const;
  double getSecondsPastSinceTimestamp(double timestampMs) const { return (serverTime() - timestampMs) * .001; }

  bool popupShownAtMenu = false;  // steers the next home-page prompt
  int adCounter = 0;              // closed windows since the last advertisement
  int adThreshold = 5;            // after so many, the next one comes
  std::string languageCode;       // "TR"

 private:
  GameManager();
  double serverAhead_ = 0;  // of `engine::seconds`, in milliseconds
  std::optional<Busy> loading_;
};
