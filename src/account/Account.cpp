#include "Api.h"
#include "PopupLogin.h"
#include "PopupSignup.h"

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
void FacebookManager::connectedToFacebook(bool, const std::string&, const std::string&, const std::string&, const std::string&) {}

void openLogin(Fn closed) {
  openPopup<PopupLogin>()->onClose([closed = std::move(closed)](PopupBase*) { engine::fire(closed); });
}
void openSignup(std::function<void(std::string, std::string)> signedUp) {
  openPopup<PopupSignup>()->onSignup([signedUp = std::move(signedUp)](PopupSignup* popup) { signedUp(popup->username, popup->password); });
}
void openRateGame() {}
void openFacebookReward(bool, int) {}
