// What the player wears, how he would look with one item changed, and what is saved when he keeps it.
#pragma once

#include "core/FPlayerStyle.h"
#include "store/catalogue/ItemKinds.h"

// Ids are the server's. An optional part is taken off with `noneOf(kind)`.
class Outfit {
 public:
  static Outfit stored();
  static int noneOf(const ItemKind& kind) { return kind.is("mask") ? noGlasses : -1; }

  FPlayerStyle tried(const ItemKind& kind, int id) const;
  int wornOf(const ItemKind& kind) const;  // also beneath a complete outfit
  bool canUse(const ItemKind& kind, int id) const;
  bool wearsMask() const { return worn.gozluk >= firstMask; }

  void wear(const ItemKind& kind, int id);
  void showFace();                                    // takes off a mask that would hide a new head
  void saveCharacter(const ItemKind& changed) const;  // on the server and on the device

  FPlayerStyle worn{};
};
