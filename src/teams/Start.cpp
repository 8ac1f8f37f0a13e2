#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"
#include "teams/chat/ChatHandler.h"

void startTeams() {
  splashEntered.connect(app, closeTeamChat);
  accountPutAside.connect(app, closeTeamChat);
  accountEnded.connect(app, ChatHandler::forgetLastMessageRead);
  accountPutAside.connect(app, [] { TeamManager::getInstance()->putAccountAside(); });
  accountEnded.connect(app, forgetTeamMissions);
  accountEnded.connect(app, [] { TeamManager::getInstance()->eraseAllData(); });
}
