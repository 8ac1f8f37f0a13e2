#include "GameManager.h"

GameManager* GameManager::getInstance() {
  static auto* instance = new GameManager;
  return instance;
}
GameManager::GameManager() {}
