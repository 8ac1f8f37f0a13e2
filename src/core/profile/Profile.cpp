// The stored fields of the player's profile.

#include "core/Delegate.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"

namespace {

std::string userKey(const char* name) { return std::string("settings/user/") + name; }

Stored<std::string> text(const char* name) { return Stored<std::string>(Of::Account, userKey(name)); }
Stored<std::string> country(const char* name) { return Stored<std::string>(userKey(name)); }  // where this device is
Stored<int> number(const char* name) { return Stored<int>(Of::Account, userKey(name)); }
Stored<int> part(const char* name) { return Stored<int>(Of::Account, userKey("player/") + name); }

// Balances are stored in another form, so that nobody finds them by looking for the number.
constexpr int64_t addend = 731'846'205, factor = 3;
Stored<double> balance(const char* name) { return Stored<double>(Of::Account, userKey(name), double(addend), Key::Scrambled); }
int readBalance(const char* name) { return int((addend - int64_t(balance(name).get())) / factor); }
void writeBalance(const char* name, int n) { balance(name) = double(addend - factor * n); }

Stored<int> guarded(const char* name) { return Stored<int>(Of::Account, userKey(name), 0, Key::Scrambled); }

}  // namespace

void UserSettings::setUserID(const std::string& id) { text("usernid") = id; }
void UserSettings::setUsername(const std::string& name) { text("username") = name; }
void UserSettings::setCountry(const std::string& code) { country("country") = code; }
void UserSettings::setSelectedCountry(const std::string& code) { country("scountry") = code; }
std::string UserSettings::getUserID() const { return text("usernid"); }
std::string UserSettings::getUsername() const { return text("username"); }
std::string UserSettings::getCountry() const { return country("country"); }
std::string UserSettings::getSelectedCountry() const { return country("scountry"); }

void UserSettings::setHead(int id) { part("head") = id; }
void UserSettings::setForma(int id) { part("forma") = id; }
void UserSettings::setKrampon(int id) { part("krampon") = id; }
void UserSettings::setSapka(int id) { part("sapka") = id; }
void UserSettings::setGozluk(int id) { part("gozluk") = id; }
void UserSettings::setKuyruk(int id) { part("kuyruk") = id; }
void UserSettings::setKombin(int id) { part("kombin") = id; }
int UserSettings::getHead() const { return part("head"); }
int UserSettings::getForma() const { return part("forma"); }
int UserSettings::getKrampon() const { return part("krampon"); }
int UserSettings::getSapka() const { return part("sapka"); }
int UserSettings::getGozluk() const { return part("gozluk"); }
int UserSettings::getKuyruk() const { return part("kuyruk"); }
int UserSettings::getKombin() const { return part("kombin"); }

FPlayerStyle UserSettings::getStyle() const {
  if (getKombin() > 0) return {.sapka = -1, .gozluk = -1, .kuyruk = -1, .kombin = getKombin()};
  return {
      .head = getHead(), .yaka = getForma(), .krampon = getKrampon(), .sapka = getSapka(), .gozluk = getGozluk(), .kuyruk = getKuyruk()};
}

void UserSettings::setStyle(const FPlayerStyle& style) {
  setHead(style.head);
  setForma(style.yaka);
  setKrampon(style.krampon);
  setSapka(style.sapka);
  setGozluk(style.gozluk);
  setKuyruk(style.kuyruk);
  setKombin(style.kombin);
}

void UserSettings::setPoints(int n) { number("stats_points") = n; }
void UserSettings::setWin(int n) { number("stats_win") = n; }
void UserSettings::setLose(int n) { number("stats_lose") = n; }
void UserSettings::setDraw(int n) { number("stats_draw") = n; }
void UserSettings::setAverage(int n) { number("stats_avg") = n; }
int UserSettings::getPoints() const { return number("stats_points"); }
int UserSettings::getWin() const { return number("stats_win"); }
int UserSettings::getLose() const { return number("stats_lose"); }
int UserSettings::getDraw() const { return number("stats_draw"); }
int UserSettings::getAverage() const { return number("stats_avg"); }

void UserSettings::setGold(int n) { writeBalance("gold", n); }
void UserSettings::setDiamond(int n) { writeBalance("diamond", n); }
void UserSettings::setSupporters(int n) { guarded("supporters") = n; }
void UserSettings::setRank(int n) { guarded("rank") = n; }
int UserSettings::getGold() const { return readBalance("gold"); }
int UserSettings::getDiamond() const { return readBalance("diamond"); }
int UserSettings::getSupporters() const { return guarded("supporters"); }
int UserSettings::getRank() const { return guarded("rank"); }

void UserSettings::setGameServicesLogged(bool on) { Stored<bool>("settings/gameserviceslogged") = on; }
bool UserSettings::isGameServicesLogged() const { return Stored<bool>("settings/gameserviceslogged"); }
void UserSettings::setCanShowFreeGoldAfterNotEnoughGold(bool on) { Stored<bool>(Of::Account, "firstshownmenu2") = on; }
bool UserSettings::canShowFreeGoldAfterNotEnoughGold() const {
  return delegate()->pageState != pages::Game && Stored<bool>(Of::Account, "firstshownmenu2", true);
}
void UserSettings::enableSpecialButtons(bool on) { Stored<bool>("specialButtonsEnabled") = on; }
bool UserSettings::isSpecialButtonsEnabled() const { return Stored<bool>("specialButtonsEnabled", true); }

void UserSettings::setSpecialBundleNextShowTime() {
  Stored<int> days(Of::Account, "specialBundleDayLoopValue", 1);
  StoreTogether together;
  Stored<double>(Of::Account, "specialBundleNextShowTime") = days * 86400. + engine::wholeEpochSeconds();
  days = days % 4 + 1;
}

int UserSettings::getSpecialBundleNextShowTime() const {
  constexpr double longestPause = 4 * 86400;  // whatever lies further ahead was stored by a clock that was wrong
  const double left = Stored<double>(Of::Account, "specialBundleNextShowTime") - engine::wholeEpochSeconds();
  return left > 0 && left <= longestPause ? int(left) : 0;
}
