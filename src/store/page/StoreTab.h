// The tabs of the store, and the interface of their rows of tiles.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "core/Words.h"
#include "game/items/Api.h"
#include "game/stadium/Api.h"
#include "store/catalogue/ItemKinds.h"

enum class StoreTab { Head, Mask, Forma, Ozel, Krampon, Sapka, Gozluk, Kuyruk, X2, Stadium, Combine, Discount };

struct TabInfo {
  StoreTab tab;
  const char* picture;
  const char* analytics;
  const char* kind = nullptr;  // of the items to wear that it lists
};

// From the top of the bar. The discounts have no button.
inline constexpr TabInfo storeTabs[] = {
    {StoreTab::X2, "special", "x2"},
    {StoreTab::Stadium, "tribun", "Stadium"},
    {StoreTab::Ozel, "ozelsut", "Special Power"},
    {StoreTab::Combine, "kombin", "Combine", "kombin"},
    {StoreTab::Mask, "mask", "Mask", "mask"},
    {StoreTab::Head, "head", "Head", "head"},
    {StoreTab::Forma, "forma", "Uniform", "forma"},
    {StoreTab::Krampon, "krampon", "Shoes", "krampon"},
    {StoreTab::Sapka, "sapka", "Hat", "sapka"},
    {StoreTab::Gozluk, "gozluk", "Glasses", "gozluk"},
    {StoreTab::Kuyruk, "kuyruk", "Tail", "kuyruk"},
};

// What the tile in the centre stands for.
struct StoreOffer {
  enum class Step { None, Use, Buy, Watch };
  Step step = Step::None;
  StoreTab tab = StoreTab::Head;
  const ItemKind* kind = nullptr;  // null: nothing to wear
  Wearable item{};
  FGameItemInfo product{};  // a copy of the pack, booster or stadium item, because a new catalogue reorders the packs
  int index = 0;            // of a booster or stadium item, in its catalogue
};

class TabTiles {
 public:
  virtual ~TabTiles() = default;
  virtual int count() const = 0;
  virtual int start() const = 0;
  virtual void fill(Node* tile, int position) = 0;
  virtual StoreOffer select(int position) = 0;
  virtual void focus(Node* /*tile*/, bool /*on*/) {}
  virtual void moved(Node* /*tile*/) {}
  virtual float tileScale() const { return 1; }
  virtual std::span<const int> newPositions() const { return {}; }  // ascending
};
