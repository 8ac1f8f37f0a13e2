#include "GameManager.h"

#include "Json.h"
#include "engine/Clock.h"
#include "platform/Activity.h"

GameManager* GameManager::getInstance() {
  static auto* instance = new GameManager;
  return instance;
}

GameManager::GameManager() : languageCode(toUpper(platform::deviceLanguage())) {}

void GameManager::showLoading() { loading_ = Busy(); }

void GameManager::hideLoading() { loading_.reset(); }

void GameManager::serverTime(double now) { serverAhead_ = now - 1000 * engine::seconds(); }

double GameManager::serverTime() const { return serverAhead_ + 1000 * engine::seconds(); }

FPlayerStyle GameManager::createStyleFromJSON(const Json& player) {
  return {.head = player.number("headid"),
          .yaka = player.number("yakaid"),
          .krampon = player.number("kramponid"),
          .sapka = player.number("sapkaid"),
          .gozluk = player.number("gozlukid"),
          .kuyruk = player.number("kuyrukid"),
          .kombin = player.number("kombinid", -1)};
}
