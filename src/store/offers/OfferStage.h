// What the popups that sell for real money have in common.
#pragma once

#include <string>
#include <vector>

#include "core/Words.h"

class ButtonImageWithText;

namespace stage {

inline constexpr Color oldPriceGrey{160, 160, 160};
inline constexpr Color priceYellow{254, 202, 62};

void openSoon(Fn open);  // after a moment, unless the page changes first

TextStyle priceLook(float size, Color color = {});  // a currency's sign that this font lacks comes from the system's font

// Tiles and plus signs spring in one after the other. `firstTile` and `firstPlus` are the seconds until the first of each.
void springIn(const std::vector<Node*>& tiles, float firstTile, const std::vector<Node*>& plusSigns, float firstPlus);
void breathe(Node* node, float factor);

// Puts a small picture behind an amount, and centres the two where the amount stood.
void addCurrency(Label* amount, Art picture, float height);

struct Buttons {
  ButtonImageWithText* later;
  ButtonImageWithText* buy;
};
struct ButtonsLook {
  Vec2 buyAt;  // "Later" stands opposite
  float height = .13_h;
  float fontSize = .35f * height;
  std::string buy = tr("Purchase");
};
Buttons addButtons(Node* in, const ButtonsLook& buttons, Fn later, Fn buy);

}  // namespace stage
