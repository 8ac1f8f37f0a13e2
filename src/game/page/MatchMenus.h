#pragma once

#include <string>

#include "ui/popups/PopupBase.h"

struct Match;

// Does what the player chooses in the page's menus: a power, the pause, an emote, the pick of powers.
class MatchMenus {
 public:
  explicit MatchMenus(Match& match) : match_(match) {}
  void connect();
  void back();         // the back key in a match that can be paused
  bool closeLatest();  // closes the menu or popup on top; false: nothing is open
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
  int highestUnderMenu_ = 0;  // z of the topmost popup when the menu was opened
  bool reopenItemsMenu_ = false;
};
