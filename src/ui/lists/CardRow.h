// A row of large cards across a full-screen popup: a swipe brings the next one to the middle, a tap on that one chooses it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/Words.h"

class CardRow : public Node {
 public:
  using Tap = std::function<void(int i)>;
  explicit CardRow(Tap tap);
  Node* strip() const { return strip_; }  // the cards' parent
  void addCard(Node* card);               // as the last one; it grows to its full size
  void select(int i);                     // shows it in the middle at once
  void glideTo(int i);                    // if there is such a card
  int selected() const { return selected_; }
  void slide(Sprite* backdrop);       // moves it along with the cards: the first card shows its left end, the last one its right end
  int held() const { return held_; }  // the card on which the finger came down, however it has moved since; else -1
  void letGo();                       // as if the finger had never been there

  Rect hitRect{-156_u, -102_u, 312_u, 208_u};  // where a press counts, from the selected card's middle; doesn't scale with the card

 protected:
  void update(float dt) override;

 private:
  bool began(const Touch& touch);
  void moved(const Touch& touch);
  void ended();
  void place(float x);
  int last() const { return int(cards_.size()) - 1; }

  Tap tap_;
  Node* strip_ = nullptr;
  std::vector<Node*> cards_;
  engine::Weak<Sprite> backdrop_;
  int selected_ = 0;
  int pressed_ = -1;
  int held_ = -1;
  int finger_ = -1;
  float pending_ = 0;
};

// `card` adds the i-th card to `in` and returns it.
CardRow* addCardRow(Node* in, int count, std::function<Node*(Node* in, int i)> card, CardRow::Tap tap);

// What else the screens of such rows share.
Sprite* addSlidingBackdrop(Node* in, const std::string& file, float height);  // follows the tilt; wide enough for `slide`
Node* addGoldPlate(Node* in);                                                 // hangs into the top left corner, always up to date
Node* addDiamondPlate(Node* in, const Node* goldPlate);                       // beside it
