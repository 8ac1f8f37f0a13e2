// What the home page and the lobby have in common: every other screen leads back to one of them.
#pragma once

#include "core/Page.h"
#include "core/Stored.h"

class HubPage : public Page {
 public:
  static bool hasParam(const char* name);
  static void offerOrAdvertise();  // when one of their large windows closes

 protected:
  // Asks every few seconds, but not while a full-screen popup covers the page.
  void watchOnlineCount(std::function<void(int)> show);
  void keepOnlineCount(const std::string& shown);
  static Stored<std::string> lastOnlineCount() { return Stored<std::string>("menuLastOnlineCount"); }

  // Fetches data that is missing or old, and does what has waited for a login. Call it at every visit.
  static void catchUp();
  void refreshProfileSoon(Fn done);
  static void showAchievedMission();
  static void checkLine();  // reports a line that was lost on a page that doesn't need one
};
