#include "core/UserSettings.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/RobotMatches.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "core/Words.h"

namespace {

Stored<int> storedSeason() { return Stored<int>(Of::Account, "season"); }
Stored<bool> linkedToFacebook() { return Stored<bool>(Of::Account, "connectedToFacebook2"); }
Stored<bool> seen(const char* what) { return Stored<bool>(Of::Account, std::string("sawInfo") + what); }
Stored<bool> fullSearchWanted() { return Stored<bool>("config/fullSearch"); }

}  // namespace

UserSettings* UserSettings::getInstance() {
  static auto* instance = new UserSettings;
  return instance;
}

UserSettings::UserSettings() {
  login_.migrate();
  login_.load();
  fullSearch_ = fullSearchWanted();
  readAccount();
}

void UserSettings::readAccount() {
  season = storedSeason();
  facebookConnected = linkedToFacebook();
  sawInfoCup = seen("Cup");
  sawInfoSeason = seen("Season");
  sawInfoTeam = seen("Team");
  sawInfoTeamMatch = seen("TeamMatch");
}

// ---- The login. Whose account it opens is decided in account/login/Login.cpp

bool UserSettings::setLoggedIn(bool in, const std::string& name, const std::string& secret) {
  if (!in) {
    StoreTogether together;
    login_.leave();
    setSeason(0);
    return true;
  }
  const bool renamed = name != username;         // if not, the profile's own spelling stays
  const bool stored = login_.set(name, secret);  // comes first, because a new password may be known only here
  StoreTogether together;
  handOver();
  if (delegate()->pageState == pages::Register) {  // where accounts are made and changed
    sawInfoCup = sawInfoSeason = true;
    seen("Cup") = true;
    seen("Season") = true;
  }
  if (renamed) setUsername(name);
  return stored;
}

bool UserSettings::passwordMatches(const std::string& password) const { return login_.passwordMatches(password); }

void UserSettings::resetDefaults() {
  {
    StoreTogether together;
    setLoggedIn(false, "", "");
    endAccount();
    robotsToBeat() = -1;
    setMute(false);
  }
  loadLogin();  // takes the login out of the secret store, now that all else is erased
}

// ---- Switches

void UserSettings::setSeason(int n) {
  season = n;
  storedSeason() = n;
}

void UserSettings::setFullSearch(bool on) {
  fullSearch_ = on;
  fullSearchWanted() = on;
}

void UserSettings::setMute(bool on) { AudioManager::getInstance()->setMute(on); }
bool UserSettings::isMuted() const { return AudioManager::getInstance()->isMuted(); }

void UserSettings::setConnectedToFacebook() {
  facebookConnected = true;
  linkedToFacebook() = true;
}
