#pragma once

#include <string>
#include <string_view>

// A login for each game server. The password rests only in the platform's secret store.
class Credentials {
 public:
  void load();                                                          // those of the chosen server
  bool set(bool loggedIn, std::string username, std::string password);  // false: it is held in memory only
  bool passwordMatches(std::string_view typed) const;
  void migrate();  // from when there was one login for all servers

  bool loggedIn = false;
  std::string username, password;

 private:
  std::string unsavedKey_;  // of the server whose login is held in memory only
};
