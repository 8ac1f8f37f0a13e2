// The picture of one wheel: twelve prizes, a ring of bulbs, and the pointer below.
#pragma once

#include <array>

#include "WheelMotion.h"
#include "progress/prizes/PrizeNode.h"

using WheelPrizes = std::array<Prize, WheelMotion::sections>;

class FortuneWheel : public Node {
 public:
  static constexpr float fullTilt = -40;

  FortuneWheel(bool special, const WheelPrizes& prizes);
  void showMotion();
  void setCustomRotation(float tilt);
  void selected();
  void startedSpinning();
  void endedSpinning(int section);

  const bool isSpecial;
  WheelMotion motion;

 private:
  std::string file(const char* part, bool lit = false) const;
  Action flicker(Sprite* lamp, float seconds) const;
  void addSection(int i, const Prize& prize);

  Sprite* goldFlash = nullptr;
  Sprite* bottom_ = nullptr;
  Node* disc = nullptr;
  Sprite* cap_ = nullptr;
  Sprite* pointer_ = nullptr;
  std::array<Sprite*, WheelMotion::sections> bulbs{};
  std::array<Node*, WheelMotion::sections> sectionContents{};
};
