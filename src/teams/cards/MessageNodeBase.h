// The frame of every card on the wall. It hangs from its origin to the right and down; the wall places it and wires its buttons.
#pragma once

#include "ui/Make.h"

class MessageNodeBase : public Node {
 public:
  MessageNodeBase();
  Node* getContainer() const { return container_; }  // for the wall to pop in
  float getMaxWidth() const { return maxWidth; }
  float getMaxHeight() const { return maxHeight; }
  virtual ButtonImage* firstButton() const { return nullptr; }
  virtual ButtonImage* secondButton() const { return nullptr; }

 protected:
  enum class Bubble { others = 1, own, green, red, blue, grey };  // as the sets of slices are numbered
  static float tailWidth() { return .035_h; }

  void createBackgroundWithSingleItem(const char* picture, float height, float width = 0);  // gives the card its size
  void createBackgroundWithParts(Bubble bubble);  // takes the card's size; the first two have a tail
  void enlarge(float factor);                     // last of all, and by less on a narrow frame

  Node* card = nullptr;  // all that is drawn
  float maxWidth = 0;
  float maxHeight = 0;

 private:
  Node* container_ = nullptr;
};
