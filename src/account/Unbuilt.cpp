#include "Api.h"

GameServicesManager* GameServicesManager::getInstance() {
  static auto* instance = new GameServicesManager;
  return instance;
}
void GameServicesManager::loginToGameServices(Fn) {}
void GameServicesManager::checkLoginGameServicesFromMenu() {}
void GameServicesManager::reportGameServicesID() {}
void GameServicesManager::loggedInCallback(const std::string&, const std::string&) {}
void GameServicesManager::loggedOutCallback() {}
void GameServicesManager::forceNextGameServicesIDReport() {}

FacebookManager* FacebookManager::getInstance() {
  static auto* instance = new FacebookManager;
  return instance;
}
void FacebookManager::connectToFacebook(bool, Fn) {}
void FacebookManager::getProfilePicture(const std::string&, std::function<void(const std::string&)>) {}
void FacebookManager::connectedToFacebook(bool, const std::string&, const std::string&, const std::string&, const std::string&) {}

void openSettings() {}
void openRateGame() {}
void openFacebookReward(bool, int) {}

void GameServicesManager::onMatchWon(int, int) {}
void GameServicesManager::onMatchLose(int, int) {}
void GameServicesManager::onMatchTie(int, int) {}

void openVolume(Fn closed) { engine::fire(closed); }
void openTutorialEnd() {}
void shareScreenshot(Fn, Fn) {}
