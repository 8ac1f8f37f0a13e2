#include "core/GameManager.h"
#include "core/RobotMatches.h"

#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "platform/Activity.h"

GameManager* GameManager::getInstance() {
  static auto* instance = new GameManager;
  return instance;
}

GameManager::GameManager() : languageCode(toUpper(platform::deviceLanguage())) {
  accountEnded.connect(app, [] {
    robotMatchReports().erase();
    UserSettings::getInstance()->eraseAccount();
    Stored<double>("linkForGoldEarnTime").erase();
  });
  accountPutAside.connect(app, [] {
    UserSettings::getInstance()->serverCountry.clear();
    delegate()->specialBundleOwned = false;
    delegate()->configReceived = false;
  });
}

void GameManager::showLoading() { loading_ = Busy(); }

void GameManager::hideLoading() { loading_.reset(); }

FPlayerStyle GameManager::createStyleFromJSON(const Json& player) {
  return {.head = player.number("headid"),
          .yaka = player.number("yakaid"),
          .krampon = player.number("kramponid"),
          .sapka = player.number("sapkaid"),
          .gozluk = player.number("gozlukid"),
          .kuyruk = player.number("kuyrukid"),
          .kombin = player.number("kombinid", -1)};
}
