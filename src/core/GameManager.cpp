#include "GameManager.h"

#include "Delegate.h"
#include "Json.h"
#include "LocalizationManager.h"

GameManager* GameManager::getInstance() {
  static auto* instance = new GameManager;
  return instance;
}

GameManager::GameManager() : languageCode(toUpper(LocalizationManager::getInstance()->code)) {}

void GameManager::showLoading() {
  if (!delegate()->hasActiveLostConnectionPopup()) loading_.emplace(0.f);
}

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
