// The surprise bag: it arrives after a wait, fills with the balls of won matches, and holds three prizes.
#pragma once

#include "core/Words.h"
#include "engine/Clock.h"

class BagPicture;
class ButtonImage;

// The bag on the home page: `in->add<TimedBag>(place)->setUp(size)`.
class TimedBag : public Node {
 public:
  void setUp(float size);
  void setUp();  // again, as after a time in the background

  static void checkTimedBagAtLogin(Fn next);
  static void bagCountChanged();
  static void updateBagCountIfNecessary();
  static bool canReceiveBalls();
  static void receiveBall(int count = 1, Fn done = {});  // on the match page only
  static void scheduleForgotNotification();
  static void loggedOut();

  ButtonImage* button = nullptr;  // null until the bag is known; replaced whenever the bag changes

 private:
  void clear();
  void refreshAfter(float seconds);
  void showBag();
  void showWaiting(BagPicture& bag);
  void showCollecting(BagPicture& bag);
  void openBag();

  float nodeSize_ = 0;
  bool popIn_ = true;
  engine::Timer refresh_;
  engine::Backoff retries_;
};

class PopupTimedBagOpen {
 public:
  static bool isActive();
};

void openSummerBag(std::string kind, int id);  // shows what a bought surprise bag held
