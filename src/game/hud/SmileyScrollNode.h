#pragma once

#include <functional>

#include "ui/lists/CustomScrollNode.h"

// The grid of the twenty team emotes, the most picked first.
class SmileyScrollNode : public CustomScrollNode {
 public:
  SmileyScrollNode* init(Ref<Sprite> stencil);
  void addItems();

  std::function<void(int id)> onPick{};  // 1 to 20
};
