#pragma once

#include <string>

#include "FPlayerStyle.h"
#include "core/profile/Credentials.h"

class Json;

// The player as this device knows them. Setters write through to the store.
class UserSettings {
 public:
  static UserSettings* getInstance();

  // ---- The login
  void loadLogin();  // of the server that is chosen now
  // False: the password could not be stored, and the login lasts only until the program ends.
  bool setLoggedIn(bool loggedIn, const std::string& username, const std::string& password);
  bool passwordMatches(const std::string& password) const;  // of this login; compares digests if it is stored
  void resetDefaults();                                     // at log-out
  void readAccount();                                       // call it after the stored fields were erased or exchanged

  const bool& loggedIn = login_.loggedIn;
  const std::string& username = login_.username;
  const std::string& password = login_.password;

  // ---- Who the player is
  void setUserID(const std::string& id);
  void setUsername(const std::string& name);
  std::string getUserID() const;
  std::string getUsername() const;
  void setCountry(const std::string& code);
  void setSelectedCountry(const std::string& code);
  std::string getCountry() const;
  std::string getSelectedCountry() const;

  // ---- The outfit
  void setHead(int id);
  void setForma(int id);
  void setKrampon(int id);
  void setSapka(int id);
  void setGozluk(int id);
  void setKuyruk(int id);
  void setKombin(int id);
  int getHead() const;
  int getForma() const;
  int getKrampon() const;
  int getSapka() const;
  int getGozluk() const;
  int getKuyruk() const;
  int getKombin() const;
  FPlayerStyle getStyle() const;
  void setStyle(const FPlayerStyle& style);  // all parts, also beneath a complete outfit

  // ---- The record
  void setPoints(int n);
  void setWin(int n);
  void setLose(int n);
  void setDraw(int n);
  void setAverage(int n);
  int getPoints() const;
  int getWin() const;
  int getLose() const;
  int getDraw() const;
  int getAverage() const;

  // ---- Balances and standing
  void setGold(int n);
  void setDiamond(int n);
  void setSupporters(int n);
  void setRank(int n);
  int getGold() const;
  int getDiamond() const;
  int getSupporters() const;
  int getRank() const;

  // ---- Switches
  void setSeason(int n);
  void setFullSearch(bool on);
  void setMute(bool on);
  void setConnectedToFacebook();
  bool isFullSearch() const { return fullSearch_; }
  bool isMuted() const;
  void setGameServicesLogged(bool on);
  void setCanShowFreeGoldAfterNotEnoughGold(bool on);
  void enableSpecialButtons(bool on);
  bool isGameServicesLogged() const;
  bool canShowFreeGoldAfterNotEnoughGold() const;
  bool isSpecialButtonsEnabled() const;
  void setSpecialBundleNextShowTime();       // in 1, 2, 3, 4, 1 days and so on
  int getSpecialBundleNextShowTime() const;  // seconds left

  void applyProfile(const Json& result);  // takes all of this over from the server's reply, in one transaction

  int season = 0;
  std::string serverCountry;
  bool fullSearchOffered = false;  // during this search
  bool facebookConnected = false;
  bool sawInfoCup = false;
  bool sawInfoSeason = false;
  bool sawInfoTeam = false;
  bool sawInfoTeamMatch = false;

 private:
  UserSettings();
  void handOver();
  Credentials login_;
  bool fullSearch_ = false;
};
