// Numbers that change before the player's eyes: countdowns, badges, and coins on their way to a balance.
#pragma once

#include "core/Words.h"
#include "engine/Clock.h"

// Shows the time left in the label, as `secondsToString` writes it. A new countdown replaces the label's old one, and ends with the label.
void countdown(Label* label, engine::Deadline until, int mode, Fn atZero = {}, bool clock = false);
void countdown(Label* label, engine::Deadline until, std::function<std::string(int seconds)> words, Fn atZero = {});
void stopCountdown(Label* label);

// The red count in the corner of a button; hidden until there is something to show.
class Badge : public Node {
 public:
  explicit Badge(float height = 14_u, Art picture = "popup/selectitems/badge.png");
  void show(int n);             // hides at 0, stops at 99
  void show(std::string mark);  // "!"

  Sprite* const disc;
  Label* const label;
};

struct CoinFlight {
  std::string picture = "page/purchase/goldParticle.png";
  Vec2 from{};
  Vec2 to{};
  int coins = 0;
  int amount = 0;                          // shared among the coins
  float every = 0;                         // seconds from one coin to the next
  std::function<void(int part)> landed{};  // the parts add up to `amount`
  Fn done{};
  Fn launched{};  // for each coin
  float height = .1_h;
  float pullGrowth = .025f;  // how much the pull grows per frame
  float fullPull = 3;        // the strongest pull; a pull of 1 moves a coin 8 units per frame
};
// Coins burst out of one place in `in` and are drawn to another. Without coins or amount it is done at once.
void fly(Node* in, CoinFlight flight);
