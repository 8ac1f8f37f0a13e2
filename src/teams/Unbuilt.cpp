#include "Api.h"

ChatHandler* TeamManager::getChatHandler() { return nullptr; }
void closeTeamChat() {}
void countNewChatMessages(std::function<void(int)> done) { engine::fire(done, 0); }
void postMatchResult(const SharedResult&, Fn done) { engine::fire(done); }

PopupBase* openTeamWall(bool) { return nullptr; }
void closeTeamWall() {}
void startTeamInvitation() {}
void openDeepLinkWall() {}
void closeDeepLinkWall() {}
