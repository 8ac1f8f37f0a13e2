// The fortune wheel's popup. It serves for one spin: choosing a wheel, throwing it, and the prize.
#pragma once

#include <optional>

#include "WheelService.h"
#include "ui/popups/PopupBase.h"

class FortuneWheelWeekNode;
class WheelCarousel;
class WheelPrize;
class WheelThrow;

class WheelScreen : public OnlyPopup<WheelScreen> {
 public:
  void setUp();
  static void dismiss();                           // closes the open one without `WheelService::followUp`
  bool isCommitted() const { return committed_; }  // its spin is paid for or thrown, and there is no way back

 private:
  void build() override;
  void addTitles();
  void addFreeSpinButton();
  void addNextSpin();
  void addSpecialSpinButton();
  void step(float dt) override;
  void showFrontWheelsParts();
  void closed() override;
  void destroyed();
  void leave();

  void spinCurrentWheel();
  void warnOfEmptyWheel();
  void buySpecialSpin();
  void offerExtraSpin();
  void zoomWheel(SpinTicket ticket);
  void commit();
  void spinInitiated();
  void stopped();
  void reveal();

  WheelService& service_ = WheelService::get();
  Box* dimLayer_ = nullptr;
  Box* spinGlowLayer_ = nullptr;
  WheelCarousel* carousel_ = nullptr;
  FortuneWheelWeekNode* weekStrip_ = nullptr;
  Node* titleBand_ = nullptr;
  Node* freeTitle_ = nullptr;
  Node* specialTitle_ = nullptr;
  Node* bottomGroup_ = nullptr;
  Node* freeGroup_ = nullptr;  // the spin button, or the time until the next spin
  Node* specialSpinButton_ = nullptr;
  Node* closeButton_ = nullptr;
  engine::Weak<Popup> question_;
  WheelThrow* throw_ = nullptr;  // once zoomed
  WheelPrize* prize_ = nullptr;

  std::optional<engine::Deadline> refreshAt_;  // while there is no free spin
  std::optional<WheelService::Outcome> outcome_;
  SpinTicket ticket_ = SpinTicket::Free;
  bool warnedOfEmptyWheel_ = false;
  bool committed_ = false;
  bool spinEnded_ = false;
  bool suppressFollowUps_ = false;
};
