#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "teams/chat/Api.h"
#include "teams/service/Api.h"

void startTeams() {
  splashEntered.connect(app, closeTeamChat);
  accountPutAside.connect(app, closeTeamChat);
  accountPutAside.connect(app, [] { TeamManager::getInstance()->putAccountAside(); });
}
