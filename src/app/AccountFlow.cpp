// The player's way in and out.
#include "account/links/Api.h"
#include "account/login/Api.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "game/ending/Api.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "store/catalogue/Api.h"
#include "store/offers/Api.h"

namespace {

Stored<int> counter(const char* name) { return Stored<int>(Of::Account, name, 0, Key::Scrambled); }

// The start-up page logs in at once.
void enterWithNewLogin() {
  delegate()->justLoggedIn = true;
  delegate()->page("Splash", false);
}

}  // namespace

void GameManager::showRegisterDialog(bool keepFacebookAccount) {
  auto* d = delegate();
  if (!keepFacebookAccount) d->facebookId = d->facebookName = d->facebookToken = "";
  ServerManager::getInstance()->makeConnection([d] {
    d->match.tutorialMatch = false;
    openSignup([](const std::string& username, const std::string& password) {
      keepLogin(username, password, Password::FromServer, justRegistered);
    });
  });
}

void GameManager::justRegistered() {
  getInstance()->popupShownAtMenu = false;
  {
    StoreTogether together;
    if (auto robots = robotsToBeat(); robots != -1) robots = robotsForBeginners;
    counter("seasonWinsBeforeTake5") = 3;
    counter("countToShowFirstBundle") = 1;
    UserSettings::getInstance()->setCanShowFreeGoldAfterNotEnoughGold(true);
  }
  StoreDiscountManager::getInstance()->suppressNextNotice = true;
  OfferManager::getInstance()->isNewUser();
  BundleOfferManager::getInstance()->isNewUser();
  enterWithNewLogin();
}

void GameManager::loggedInManually() {
  getInstance()->popupShownAtMenu = false;
  {
    StoreTogether together;
    robotsToBeat() = -1;
    for (const char* name : {"seasonWinsBeforeTake5", "countToShowFirstBundle"}) counter(name) = -1;
    Stored<bool>("firstshownmenu", true) = false;
  }
  GameServicesManager::getInstance()->forceNextGameServicesIDReport();
  StoreDiscountManager::getInstance()->suppressNextNotice = true;
  enterWithNewLogin();
}

void GameManager::loginWithGameServices(bool silent) {
  auto* services = GameServicesManager::getInstance();
  auto send = [services, silent] {
    ask(engine::page()->alive, command::ownerOfLink, {{"gameServicesId", services->gameServicesId}},
        [silent](const Reply& reply) {
          const std::string username = reply.result.text("username");
          if (reply.ok && !username.empty()) {
            keepLogin(username, reply.result.text("password"), Password::FromServer, loggedInManually);
          } else if (!silent && undecided(reply)) {
            refused(reply, tr("Info"));
          } else if (!silent) {
            showRegisterDialog(false);  // no account is linked with this sign-in
          }
        },
        {.secret = true});
  };
  auto connect = [send] {
    if (delegate()->pageState != pages::Register) return;
    ServerManager::getInstance()->makeConnection(send);
  };
  if (services->gameServicesId.empty())
    services->loginToGameServices(connect);
  else
    connect();
}

void GameManager::loggedOut() {
  tell(command::logOut);
  AudioManager::getInstance()->stopBackgroundMusic();
  UserSettings::getInstance()->resetDefaults();
  delegate()->mainSocket->killSocket();
  delegate()->leaveFor("Splash");
}

void GameManager::showFacebookPopup(bool silent) {
  ask(engine::page()->alive, command::facebookReward, {},
      [silent](const Reply& reply) {
        if (!reply.ok) return;
        const bool before = reply.result.flag("connectedBefore");
        if (silent && before)
          UserSettings::getInstance()->setConnectedToFacebook();
        else
          openFacebookReward(before, reply.result.number("gold"));
      },
      {.overlay = !silent});
}

void GameManager::returnedToSplash() {
  lastVersionCheckMinutes = 0;
  AudioManager::getInstance()->stopBackgroundMusic();
  enterTitle();
}

void GameManager::checkOfflineAIKillJSON() { engine::after(engine::page()->alive, 2, sendRobotReports); }
