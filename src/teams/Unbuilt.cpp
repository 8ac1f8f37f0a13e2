#include "Api.h"

TeamManager* TeamManager::getInstance() {
  static auto* instance = new TeamManager;
  return instance;
}
void TeamManager::fetchTeamData(bool, Fn done) { engine::fire(done); }
void TeamManager::eraseAllData() {}
bool TeamManager::hasTeam() const { return false; }
Team TeamManager::getTeamData() const { return {}; }
std::string TeamManager::getFlagPath() const { return getFlagPathByIndex(1); }
std::string TeamManager::getFlagPathByIndex(int index) { return sformat("popup/team/logo/%i.png", std::max(1, std::min(index, 57))); }
void TeamManager::getTeamDetail(Alive::Token, int, std::function<void(const TeamWithMembers&)>) {}
void TeamManager::showTeamInfo(int, const std::string&) {}
void TeamManager::shareMatchResult(const UserMatchResult&, const UserMatchResult&, bool, Fn done) { engine::fire(done); }
int TeamManager::teamMatchPoints() const { return 0; }

void closeTeamChat() {}

void TeamMatchChest::receiveGold(int, Fn done) { engine::fire(done); }
