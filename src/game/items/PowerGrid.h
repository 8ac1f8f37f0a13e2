#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/Words.h"

struct FGameItemInfo;
class PowerPick;
class SlideStrip;

// The picker's two rows of powers, which slide sideways behind a window.
class PowerGrid : public Node {
 public:
  using Tap = std::function<void(const FGameItemInfo&)>;  // gets the power with the price that the grid shows

  explicit PowerGrid(Vec2 frameSize);
  void fill(const PowerPick& pick, Tap tap);
  void show(const PowerPick& pick);

 private:
  struct Cell {
    Sprite* icon;
    Node* price;
    Node* badge;
    Label* count;
    Sprite* tick;
  };
  Node* addCell(int place, Art picture, std::string title);
  void addPower(int place, const FGameItemInfo& power, Tap tap);

  SlideStrip* strip_;
  std::map<std::string, Cell> cells_;  // of the powers that may be picked
};
