#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"

void startTeams() {
  splashEntered.connect(app, closeTeamChat);
  accountEnded.connect(app, [] { TeamManager::getInstance()->eraseAllData(); });
}
