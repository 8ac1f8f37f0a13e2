#pragma once

#include <string>

#include "core/Words.h"

// The player at the platform's game services: sign-in, achievements and the fans' leaderboard.
class GameServicesManager {
 public:
  static GameServicesManager* getInstance();
  void init();  // loads what the last sign-in stored; the id only with consent, because the game server gets it

  void loginToGameServices(Fn done);      // `done` runs only after a successful sign-in
  void checkLoginGameServicesFromMenu();  // signs in, but only at the first visit of the register page
  void loggedInCallback(const std::string& id, const std::string& name);
  void loggedOutCallback();
  void reportGameServicesID();  // to the game server, once
  void forceNextGameServicesIDReport();

  void onMatchWon(int goalsFor, int goalsAgainst);
  void onMatchLose(int goalsFor, int goalsAgainst);
  void onMatchTie(int goalsFor, int goalsAgainst);
  void checkAchievements();  // asks the server for the player's totals, and reports what they have reached
  void showAchievements();
  void showLeaderboardTaraftar();

  std::string gameServicesId, gameServicesName;
  bool signedIn = false;

 private:
  GameServicesManager() { init(); }

  Fn loginCallback;
};
