// The tag that hangs at a tile of the store.
#pragma once

#include <string>

#include "core/Words.h"

class CostTag : public Node {
 public:
  CostTag(const char* picture, float height);
  Label* write(std::string words, Color color);
  void writePrice(int price, int discountedPrice, Color color);

 private:
  Label* addLine(std::string words, float size, float y, Color color, const char* font = "forcetogrobold");

  Node* band_ = nullptr;  // the parent of its lines, slanted like the tag
  float room_ = 0;
};
