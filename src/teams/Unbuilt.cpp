#include "Api.h"

TeamManager* TeamManager::getInstance() {
  static auto* instance = new TeamManager;
  return instance;
}
void TeamManager::fetchTeamData(bool, Fn done) { engine::fire(done); }
