#include "core/UserSettings.h"
#include "core/RobotMatches.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/Stored.h"

namespace {

Stored<bool> seen(const char* what) { return Stored<bool>(std::string("sawInfo") + what); }

}  // namespace

UserSettings* UserSettings::getInstance() {
  static auto* instance = new UserSettings;
  return instance;
}

UserSettings::UserSettings() {
  season = Stored<int>("season");
  login_.migrate();
  loadLogin();
  sawInfoCup = seen("Cup");
  sawInfoSeason = seen("Season");
  sawInfoTeam = seen("Team");
  sawInfoTeamMatch = seen("TeamMatch");
  facebookConnected = Stored<bool>("connectedToFacebook2");
  fullSearch_ = Stored<bool>("config/fullSearch");
}

void UserSettings::loadLogin() { login_.load(); }

bool UserSettings::setLoggedIn(bool in, const std::string& username, const std::string& password) {
  StoreTogether together;
  if (in && delegate()->pageState == pages::Register) {  // where accounts are made and changed
    std::string before;
    if (loggedIn)
      before = toLower(login_.username);
    else if (!getUserID().empty())  // offline play has no id
      before = toLower(getUsername());
    if (!before.empty() && before != toLower(username)) endAccount();
    sawInfoCup = sawInfoSeason = true;
    seen("Cup") = true;
    seen("Season") = true;
  }
  const bool stored = login_.set(in, username, password);
  if (in)
    setUsername(username);
  else
    setSeason(0);
  return stored;
}

bool UserSettings::passwordMatches(const std::string& password) const { return login_.passwordMatches(password); }

void UserSettings::resetDefaults() {
  StoreTogether together;
  setLoggedIn(false, "", "");
  robotsToBeat() = -1;
  sawInfoCup = sawInfoSeason = sawInfoTeam = false;
  for (const char* what : {"Cup", "Season", "Team"}) seen(what) = false;
  setMute(false);
  setUsername("");
  setCanShowFreeGoldAfterNotEnoughGold(true);
  eraseAccount();
}

// A profile may leave fields out, and the training match is played before there is one: neither may find the last player's.
void UserSettings::eraseAccount() {
  StoreTogether together;
  setUserID("");
  setStyle({.kombin = 0});
  setPoints(0);
  setWin(0);
  setLose(0);
  setDraw(0);
  setAverage(0);
  setGold(0);
  setDiamond(0);
  setSupporters(0);
  setRank(0);
  Stored<int>("prevAnnouncementID") = -1;
  facebookConnected = false;
  Stored<bool>("connectedToFacebook2") = false;
}

void UserSettings::setSeason(int n) {
  season = n;
  Stored<int>("season") = n;
}

void UserSettings::setFullSearch(bool on) {
  fullSearch_ = on;
  Stored<bool>("config/fullSearch") = on;
}

void UserSettings::setMute(bool on) { AudioManager::getInstance()->setMute(on); }
bool UserSettings::isMuted() const { return AudioManager::getInstance()->isMuted(); }

void UserSettings::setConnectedToFacebook() {
  facebookConnected = true;
  Stored<bool>("connectedToFacebook2") = true;
}
