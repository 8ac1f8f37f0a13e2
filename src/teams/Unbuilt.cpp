#include "Api.h"

ChatHandler* TeamManager::getChatHandler() { return nullptr; }
void closeTeamChat() {}
void countNewChatMessages(std::function<void(int)> done) { engine::fire(done, 0); }
void postMatchResult(const SharedResult&, Fn done) { engine::fire(done); }

PopupBase* openTeamWall(bool) { return nullptr; }
void closeTeamWall() {}
void openDeepLinkWall() {}
void closeDeepLinkWall() {}

void TeamMatchChest::receiveGold(int, Fn done) { engine::fire(done); }
