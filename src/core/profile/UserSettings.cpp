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
    const std::string before = toLower(loggedIn ? login_.username : getUserID().empty() ? "" : getUsername());  // offline play has no id
    if (!before.empty() && before != toLower(username)) accountEnded.emit();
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
  setUserID("");
  sawInfoCup = sawInfoSeason = sawInfoTeam = false;
  for (const char* what : {"Cup", "Season", "Team"}) seen(what) = false;
  setMute(false);
  setUsername("");
  setCanShowFreeGoldAfterNotEnoughGold(true);
  eraseAccount();
}

// A profile may leave fields out, and the training match is played before there is one: neither may find the last player's.
void UserSettings::eraseAccount() {
  using U = UserSettings;
  StoreTogether together;
  setStyle({.kombin = 0});
  for (auto set : {&U::setPoints, &U::setWin, &U::setLose, &U::setDraw, &U::setAverage}) (this->*set)(0);
  for (auto set : {&U::setGold, &U::setDiamond, &U::setSupporters, &U::setRank}) (this->*set)(0);
  Stored<int>("prevAnnouncementID") = -1;
  Stored<bool>("connectedToFacebook2") = facebookConnected = false;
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
