#include "Api.h"

void ChatHandler::close() {}

TeamManager* TeamManager::getInstance() {
  static auto* instance = new TeamManager;
  return instance;
}
void TeamManager::eraseAllData() {}
ChatHandler* TeamManager::getChatHandler() {
  static auto* chat = new ChatHandler;
  return chat;
}
