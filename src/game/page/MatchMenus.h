#pragma once

#include <string>

#include "ui/popups/PopupBase.h"

struct Match;

// What the page's menus set off: a power, the pause, an emote, the pick.
class MatchMenus {
 public:
  explicit MatchMenus(Match& match) : match_(match) {}
  void connect();
  void back();         // the back key in a match that can be paused
  bool closeLatest();  // what lies on top, be it a menu or a popup; false: nothing is open
  void closePausePopup();

 private:
  bool canUsePower() const;
  void usePower(const std::string& name, int diamondPrice);
  void reportPower(const std::string& name, int diamondPrice);
  void toggled(bool open);
  bool coveredByOwnPopup() const;
  void emotesOpened();
  void emotesClosed();
  void picked();

  Match& match_;
  engine::Weak<PopupBase> pausePopup_;
  int highestUnderMenu_ = 0;  // of the popups that were open when the menu was
  bool reopenItemsMenu_ = false;
};
