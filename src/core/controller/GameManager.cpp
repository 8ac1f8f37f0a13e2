#include "core/GameManager.h"

#include "core/Json.h"
#include "platform/Activity.h"

GameManager* GameManager::getInstance() {
  static auto* instance = new GameManager;
  return instance;
}

GameManager::GameManager() : languageCode(toUpper(platform::deviceLanguage())) {}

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
