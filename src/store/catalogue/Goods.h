// Picture and name of any prize. `kind` is "gold", "diamond" or "spin" with an amount, a kind of item to wear ("head", "mask",
// "yaka" or "forma" and so on) with its id, or the key of a super power, a booster or a stadium item.
#pragma once

#include <string>

#include "core/Words.h"

// Returns a node at the origin of `in`, with the picture centred on it and about `height` high. It stays empty for an unknown kind.
Node* addItemPicture(Node* in, std::string kind, int value, float height);
std::string itemCaption(std::string kind, int value);  // the amount, or the translated name; "" for an unknown kind
bool isWearable(std::string_view kind);
