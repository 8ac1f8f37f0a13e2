#pragma once

#include "engine/Life.h"

class PopupConfirm;
class PopupWait;
struct Match;

// Two players agree on another match: one asks and waits, the other says yes or no.
class Rematch {
 public:
  explicit Rematch(Match& match);

  void request();
  void reset();  // closes what is open, without a word to the server
  void resultOpened();
  void leave();     // call it when the page is left: tells the opponent that there is no rematch
  void lineLost();  // rules a rematch out, and tells a player who waits for one

  // What the opponent did.
  void asked();
  void declined();
  void withdrawn();

 private:
  void sendRematchRequest();
  bool resultIsShown() const;
  void closeOffer();

  Match& match_;
  engine::Weak<PopupWait> rematchWaitPopup;
  engine::Weak<PopupConfirm> rematchOfferConfirm;
  bool rematchRequested = false;
  bool askedEarly_ = false;  // the opponent has asked before our result was shown
};
