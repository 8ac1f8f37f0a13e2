#pragma once

#include <string>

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
  void onMatchWon(int ownScore, int opponentScore);
  void onMatchLose(int ownScore, int opponentScore);
  void onMatchTie(int ownScore, int opponentScore);
  std::string playerId, playerName;
  bool signedIn = false;
};

class FacebookManager {
 public:
  static FacebookManager* getInstance();
  void connectedToFacebook(bool ok, const std::string& token, const std::string& id, const std::string& name, const std::string& fourth);
  void setFacebookConnected(bool connected) { facebookConnected = connected; }
  void connectToFacebook(bool forFriends, Fn done);  // guard both callbacks yourself
  void getProfilePicture(const std::string& facebookId, std::function<void(const std::string& path)> done);
  bool facebookConnected = false;
};

void openFacebookReward(bool connectedBefore, int gold);
