#pragma once

#include <array>

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;

// Asks for one to five stars.
class PopupRateGame : public PopupBase {
 private:
  void build() override;
  bool onTouchBegan(Vec2 at);
  void onTouchMoved(Vec2 at);
  void onTouchEnded();
  void choose(int star);
  bool pleased() const { return selected > 2; }
  void onVote();

  ButtonImage* voteButton = nullptr;
  std::array<Sprite*, 5> stars{};
  int selected = -1;  // 0 is one star
  float starScale = 1;
};

// Thanks for a good vote, and leads to the store's own rating.
class PopupRateGameMarket : public PopupBase {
 public:
  void setUp(int lastStar) { rating = lastStar; }

 private:
  void build() override;

  int rating = 0;
};
