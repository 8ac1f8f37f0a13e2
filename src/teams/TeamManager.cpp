#include "Api.h"

void ChatHandler::close() {}

TeamManager* TeamManager::getInstance() {
  static auto* instance = new TeamManager;
  return instance;
}
void TeamManager::fetchTeamData(bool, Fn done) { engine::fire(done); }
void TeamManager::eraseAllData() {}
ChatHandler* TeamManager::getChatHandler() {
  static auto* chat = new ChatHandler;
  return chat;
}
