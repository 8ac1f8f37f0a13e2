// What the server has said of the wheels, the spins that are sent to it, and what follows when the wheel's screen closes.
#pragma once

#include <optional>

#include "Api.h"
#include "FortuneWheel.h"
#include "core/Ask.h"
#include "core/Stored.h"
#include "engine/Clock.h"

// What a spin is paid with.
enum class SpinTicket { Free, Video, Diamonds, Granted };
inline bool isForSpecialWheel(SpinTicket ticket) { return ticket == SpinTicket::Diamonds || ticket == SpinTicket::Granted; }

class WheelService {
 public:
  static WheelService& get();

  void open();  // fetches the prizes first
  void openWithDataHeld();
  void grantSpecialSpin(Fn done);
  bool opensAtMenu() const;
  void prizeCollected(SpinTicket ticket);
  void followUp();  // the player has left the wheel
  void forget();

  // `done` gets the section and its prize, or nothing if the spin has failed.
  struct Outcome {
    int section;
    Prize prize;
  };
  void spin(SpinTicket ticket, std::function<void(std::optional<Outcome>)> done);
  void takeSpinStatus(const Json& status);
  engine::Deadline whenToAskAgain();  // for the next free spin

  WheelPrizes freePrizes;
  WheelPrizes specialPrizes;
  int freeSpinsLeft = 0;
  engine::Deadline nextSpin;
  int specialSpinPrice = 0;
  int dailySpinCount = 0;  // the day of the streak
  bool videoSpinAvailable = false;
  bool wheelStateReceived = false;

  // The server has granted a spin that isn't used yet. Stored, because only this device knows of it.
  static Stored<bool> freeSpecialSpinPending() { return Stored<bool>(Of::Account, "freeSpecialSpinPending"); }

  // From one screen to the next
  PopupFortuneWheel::Wheel wheelToShow = PopupFortuneWheel::Free;
  bool extraSpinOffered = false;
  bool openOnSpecialWheel = false;
  bool showAtMenu = false;
  bool openedAtMenu = false;

  engine::Weak<FortuneWheelButton> activeButton;

 private:
  void fetchData();
  bool takeData(const Json& result);

  Fn afterSpinCallback_;  // of the granted spin
  engine::Backoff overdue_;
  Alive opening_;
};
