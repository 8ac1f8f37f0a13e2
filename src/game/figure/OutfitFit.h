#pragma once

#include "core/FPlayerStyle.h"
#include "engine/Types.h"

bool headShowsUnder(int glasses);  // false only for masks that cover the whole head

// How the parts of a head make room for each other, for a figure that faces right.
struct OutfitFit {
  static constexpr engine::Rect whole{0, 0, 1, 1};

  engine::Rect head = whole;  // what is shown of the picture, in shares of it from the top left
  engine::Rect mask = whole;
  engine::Vec2 hat{};
  float hatTurn = 0;
  engine::Vec2 glasses{};
};

OutfitFit fitOutfit(int head, int hat, int glasses, bool headShown);
