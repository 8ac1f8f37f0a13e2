// A prize that the server has granted, as events and the wheel present it: its picture, with amount, name or price.
#pragma once

#include "core/GameManager.h"
#include "core/Words.h"

struct Prize {
  std::string type{};  // as `addItemPicture` knows them
  int value = 0;       // an amount, seconds, or an item's id
};

class PrizeNode : public Node {
 public:
  // Also fetches again what the prize changes. `withDuration`: a booster says how long it lasts.
  PrizeNode(const Prize& prize, bool withDuration);
  void grow();

  const GameManager::RewardKind kind;
  Label* valueLabel = nullptr;  // of gold, diamonds and spins
  Node* caption = nullptr;      // the words, or the glow behind something to wear

 private:
  void addPower(const Prize& prize);
  void addBooster(const Prize& prize);
  void addCosmetic(const Prize& prize);
};

// Call it for a granted prize that wasn't shown, as when a match has closed its screen. Fetches again what the prize changes.
void takeUnseen(const Prize& prize);

Node* addPrizePicture(Node* in, Vec2 at, const Prize& prize, float height);
void addPriceTag(Node* in, const Prize& wearable);  // if the store sells it
TextStyle amountLook(float size = .065_h);
