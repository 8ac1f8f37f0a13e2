#pragma once

#include <string>

#include "core/profile/Credentials.h"
#include "GameManager.h"

class Json;

// The player as this device knows them. Setters write through to the store.
class UserSettings {
 public:
  static UserSettings* getInstance();

  void loadLogin();  // of the server that is chosen now
  void setLoggedIn(bool loggedIn, const std::string& username, const std::string& password);
  bool passwordMatches(const std::string& password) const;  // of this login, without looking at it
  void resetDefaults();                                     // at log-out

  const bool& loggedIn = login_.loggedIn;
  const std::string &username = login_.username, &password = login_.password;

  void setUserID(const std::string&id), setUsername(const std::string&name);
  std::string getUserID() const, getUsername() const;
  void setCountry(const std::string&code), setSelectedCountry(const std::string&code);
  std::string getCountry() const, getSelectedCountry() const;

  void setHead(int id), setForma(int id), setKrampon(int id), setSapka(int id), setGozluk(int id), setKuyruk(int id), setKombin(int id);
  int getHead() const, getForma() const, getKrampon() const, getSapka() const, getGozluk() const, getKuyruk() const, getKombin() const;
  FPlayerStyle getStyle() const;
  void setStyle(const FPlayerStyle& style);  // all parts, also beneath a complete outfit

  void setPoints(int n), setWin(int n), setLose(int n), setDraw(int n), setAverage(int n);
  int getPoints() const, getWin() const, getLose() const, getDraw() const, getAverage() const;

  void setGold(int n), setDiamond(int n), setSupporters(int n), setRank(int n);
  int getGold() const, getDiamond() const, getSupporters() const, getRank() const;

  void setSeason(int n), setFullSearch(bool on), setMute(bool on), setConnectedToFacebook();
  bool isFullSearch() const { return fullSearch_; }
  bool isMuted() const;
  void setGameServicesLogged(bool on), setCanShowFreeGoldAfterNotEnoughGold(bool on), enableSpecialButtons(bool on);
  bool isGameServicesLogged() const, canShowFreeGoldAfterNotEnoughGold() const, isSpecialButtonsEnabled() const;
  void setSpecialBundleNextShowTime();       // in 1, 2, 3, 4, 1 days and so on
  int getSpecialBundleNextShowTime() const;  // seconds left

  void applyProfile(const Json& result);  // the server's word on all of this, as one

  int season = 0;
  std::string serverCountry;
  bool fullSearchOffered = false;  // during this search
  bool facebookConnected = false, sawInfoCup = false, sawInfoSeason = false, sawInfoTeam = false, sawInfoTeamMatch = false;

 private:
  UserSettings();
  Credentials login_;
  bool fullSearch_ = false;
};
