#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"

void startTeams() {
  splashEntered.connect(app, closeTeamChat);
  accountPutAside.connect(app, closeTeamChat);
  accountPutAside.connect(app, [] { TeamManager::getInstance()->putAccountAside(); });
}
