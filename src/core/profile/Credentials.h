#pragma once

#include <string>
#include <string_view>

bool sameName(const std::string& a, const std::string& b);  // as servers see it: capitals don't matter

// A login for each game server. Name and password are kept only in the platform's secret store, as one entry.
class Credentials {
 public:
  void load();                                           // that of the chosen server
  bool set(std::string username, std::string password);  // false: it is held in memory only
  void leave();                                          // the next `load` takes it out of the secret store
  bool passwordMatches(std::string_view typed) const;
  void migrate();  // from an older version, which had one login for all servers

  bool loggedIn = false;
  std::string username, password;

 private:
  std::string unsavedAt_;  // the server whose login is held in memory only
};
