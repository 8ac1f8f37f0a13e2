// The kinds of things to wear, with all the words that the server, the pictures and the screens have for them.
#pragma once

#include <compare>
#include <span>
#include <string>

#include "core/FPlayerStyle.h"
#include "core/Words.h"

// As the server names it: a mask is a pair of glasses with a high id.
struct Wearable {
  std::string kind{};
  int id = 0;
  friend auto operator<=>(const Wearable&, const Wearable&) = default;
};

struct ItemKind {
  const char* word;        // of the store's lists
  const char* serverWord;  // of prices and purchases
  const char* folder;      // of the pictures
  int FPlayerStyle::*part;
  int firstId;    // what the server adds to an id of the store's list
  bool optional;  // may be left off
  const char* caption;
  const char* turkishCaption;  // null = the caption's translation
  Vec2 middle;                 // of the item, measured from the centre of its picture, which is 200 wide and high
  float extent;

  Wearable item(int listed) const { return {serverWord, listed + firstId}; }
  bool is(std::string_view listWord) const { return word == listWord; }
  bool isNone(int id) const;  // whether `id` means "nothing worn"; server, tiles and new players use different ones for that
};

std::span<const ItemKind> itemKinds();
const ItemKind* findItemKind(std::string_view word);  // by list word or folder; null: nothing to wear
const ItemKind* kindOf(const Wearable& item);
Wearable serverItem(std::string_view word, int id);  // an unknown word stays as it is
