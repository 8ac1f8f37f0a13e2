#pragma once

#include <string>

#include "core/Words.h"

// The player at the platform's game services: sign-in, achievements and the fans' leaderboard.
class GameServicesManager {
 public:
  static GameServicesManager* getInstance();
  void init();  // what the last sign-in has left; the id only with consent, since the game server gets it

  void loginToGameServices(Fn done);      // `done` waits for a sign-in that succeeds
  void checkLoginGameServicesFromMenu();  // at the first visit
  void loggedInCallback(const std::string& id, const std::string& name);
  void loggedOutCallback();
  void reportGameServicesID();  // to the game server, once
  void forceNextGameServicesIDReport();

  void onMatchWon(int goalsFor, int goalsAgainst);
  void onMatchLose(int goalsFor, int goalsAgainst);
  void onMatchTie(int goalsFor, int goalsAgainst);
  void checkAchievements();  // by the server's totals
  void showAchievements();
  void showLeaderboardTaraftar();

  std::string gameServicesId, gameServicesName;
  bool signedIn = false;

 private:
  GameServicesManager() { init(); }

  Fn loginCallback;
};
