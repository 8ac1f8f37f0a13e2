// The base of every card on the wall. Its origin is its upper left corner. The wall places it, and connects its buttons.
#pragma once

#include "ui/Make.h"

class MessageNodeBase : public Node {
 public:
  MessageNodeBase();
  Node* getContainer() const { return container_; }  // the wall animates it when the card appears
  float getMaxWidth() const { return maxWidth; }
  float getMaxHeight() const { return maxHeight; }
  virtual ButtonImage* firstButton() const { return nullptr; }
  virtual ButtonImage* secondButton() const { return nullptr; }

 protected:
  enum class Bubble { others = 1, own, green, red, blue, grey };  // numbered like the pictures of their parts
  static float tailWidth() { return .035_h; }

  void createBackgroundWithSingleItem(const char* picture, float height, float width = 0);  // gives the card its size
  void createBackgroundWithParts(Bubble bubble);  // set the card's size first; `others` and `own` have a tail
  void enlarge(float factor);                     // call it last; it enlarges less on a narrow frame

  Node* card = nullptr;  // all that is drawn
  float maxWidth = 0;
  float maxHeight = 0;

 private:
  Node* container_ = nullptr;
};
