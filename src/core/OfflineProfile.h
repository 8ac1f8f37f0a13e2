#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "core/Json.h"

class SocketTCP;

// Stands in for the server in offline play: answers what the game needs to run, from the packaged defaults and the
// player's own profile. Every change is saved at once.
class OfflineProfile {
 public:
  static OfflineProfile* getInstance();
  static void enter(std::function<void()> done);  // from now on play is offline; `done` when profile, store and skills are there
  static void leave();                            // does nothing unless play is offline

  void load();
  void save() const;
  std::string username() const;
  void setUsername(const std::string& name);
  static void addGold(int amount);  // won or, below 0, spent: shown at once, and part of every later profile
  bool owns(const std::string& part, int id) const;

  // The reply comes later, through the connection's own listeners. False: this command has none.
  bool answer(SocketTCP& socket, int command, std::string_view body);

 private:
  OfflineProfile() { load(); }
  // The results of the answers, as JSON text.
  std::string config() const;
  std::string profile() const;
  Body preferences() const;
  std::string skills() const;
  std::string purchases() const;
  std::string specialTimes() const;
  std::string powerups() const;
  std::string specialProduct(const Json& request);
  std::string setSkillLevel(const Json& request);  // "": there is no such skill
  void saveOutfit(const Json& request);

  Json defaults_;
  std::string username_;
  int jerseyColor_ = 1;
  std::array<int, 4> skillLevels_{};  // in the order of `skillNames`
  std::array<int, 7> outfit_{};       // item ids in the order of `outfitParts`
};
