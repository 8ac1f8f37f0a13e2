// The fortune wheel, and the button that leads to it.
#pragma once

#include "core/Words.h"

class ButtonImage;

class PopupFortuneWheel {
 public:
  enum Wheel { Free = 1, Special = 2 };

  static void showWheel(Wheel inFront);
  static void spinSpecialWheelForFree(Fn done = {});  // for a spin that the server has granted; `done` runs after its prize
  static void keepSpecialSpin();                      // the same, if the player has left the page: the next home page opens the wheel
  static bool isActive();
};

// Shows the free spins, or the time until the next. Offline it is only a picture.
class FortuneWheelButton : public Node {
 public:
  void setUp(float height);
  void fetchData();
  void createBadge();
  void clearBadge();

  static void updateActiveButton();
  static void showPopupAtMenu();  // the next home page opens the wheel
  static void doNotShowPopupAtMenu();
  static bool willShowPopupAtMenu();
  static void scheduleForgotNotification();
  static void loggedOut();

  ButtonImage* wheelButton = nullptr;

 private:
  void openAtMenu();
  void addSpinCount();
  void addCountdown();

  Node* badge_ = nullptr;
};

FortuneWheelButton* addWheelButton(Node* in, Place place, float height);
