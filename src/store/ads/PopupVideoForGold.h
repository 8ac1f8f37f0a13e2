// Pays gold or diamonds for watching a video. The server sets the wait until the next one. No screen has its button at present.
#pragma once

#include "ui/ButtonImageWithText.h"
#include "ui/popups/PopupBase.h"

struct Reply;

class PopupVideoForGold : public PopupBase {
 public:
  static Ref<ButtonImage> createVideoForGoldButton(float height, bool animated);  // with a badge while a video is ready
  static void forget();
  void setUp();

 private:
  void build() override;
  void showOffer(const Reply& reply);
  void addHeading(float width);
  void addWaitingTime(int seconds, float width);
  void addVideoButton(bool ready);
  void addCounter();
  void watchVideo();
  static void claim(engine::Weak<PopupVideoForGold> self);
  void celebrate();
  void launchCoins();
  void coinLanded(int part);
  int balance() const;
  void reopen();

  bool gold_ = true;
  int reward_ = 0;
  int shownBalance_ = 0;
  Node* holder_ = nullptr;
  ButtonImage* videoButton_ = nullptr;
  ButtonImage* closeButton_ = nullptr;
  Sprite* ring_ = nullptr;
  Sprite* flashRing_ = nullptr;
  ButtonImageWithText* counter_ = nullptr;
  Label* rewardLabel_ = nullptr;
};
