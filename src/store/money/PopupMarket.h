// The market where diamonds are turned into gold.
#pragma once

#include <array>

#include "IAPManager.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;
class CurrencyBar;
class SlideStrip;

class PopupMarket : public OnlyPopup<PopupMarket> {
 public:
  PopupMarket* setUp();

 protected:
  void build() override;
  void closed() override;
  void step(float dt) override;

 private:
  struct Card {
    ButtonImage* button = nullptr;
    Label* price = nullptr;
    Sprite* cover = nullptr;
  };

  void addCards();
  void addCard(int packet, float height);
  void addTopBar();
  void choose(int packet);
  void buy(int packet);
  void animatePurchase(int packet, int goldBefore);
  void sendCoins(int packet);
  void endAnimation();
  void updateGoldAndDiamond();

  std::array<Card, IAPManager::goldPackets> cards{};
  Label* notice_ = nullptr;  // in place of the cards
  SlideStrip* strip = nullptr;
  CurrencyBar* goldBar = nullptr;
  CurrencyBar* diamondBar = nullptr;
  bool animating = false;
  int goldInTheAir_ = 0;            // the player's already, but not yet on the counter
  engine::Weak<PopupBase> dialog_;  // the latest that it has opened
};
