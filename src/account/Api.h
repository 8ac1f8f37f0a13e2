#pragma once

#include <functional>
#include <string>

#include "UserConsentManager.h"
#include "core/Words.h"

class GameServicesManager {
 public:
  static GameServicesManager* getInstance();
  void loginToGameServices(Fn done);
  void checkLoginGameServicesFromMenu();  // at the first visit
  void reportGameServicesID();
  void loggedInCallback(const std::string& id, const std::string& name);
  void loggedOutCallback();
  void forceNextGameServicesIDReport();
  std::string playerId, playerName;
  bool signedIn = false;
};

class FacebookManager {
 public:
  static FacebookManager* getInstance();
  void connectedToFacebook(bool ok, const std::string& token, const std::string& id, const std::string& name, const std::string& fourth);
};

void openLogin(Fn closed = {});
void openSignup(std::function<void(std::string username, std::string password)> signedUp);
void openRateGame();
void openFacebookReward(bool connectedBefore, int gold);
