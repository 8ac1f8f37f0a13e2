// The popup that opens a bag: the first tap opens it, each further one pulls out a prize, and a button collects them all.
#pragma once

#include <vector>

#include "progress/prizes/PrizeNode.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;

class BagReveal : public PopupBase {
 protected:
  struct Item {
    Node* holder;
    GameManager::RewardKind kind;
    Label* caption = nullptr;
  };

  BagReveal();
  void build() override;
  void step(float dt) override;

  virtual ButtonImage* addBag() = 0;
  virtual void showBagOpen() = 0;
  virtual Sprite* bagImage() const = 0;
  // Fills the holder, which starts small in the bag's mouth, and sends it to its place.
  virtual Item newItem(Node* holder, size_t slot) = 0;
  virtual void itemArrived() {}
  virtual void allArrived() {}  // just before it closes

  std::vector<Prize> prizes;  // until they are known the bag stays shut
  bool tapReady = false;
  float flareSpeed = 1;

 private:
  void tapped();
  void openBag();
  void pullItem();
  void createHandAnimation();
  void offerReward();
  void collect(ButtonImage* button);
  void sendHome();

  Box* darkLayer_ = nullptr;
  ButtonImage* bag_ = nullptr;
  Node* flares_ = nullptr;
  Node* prizeLayer_ = nullptr;
  Sprite* hand_ = nullptr;
  std::vector<Item> items_;
  float flareDirection_ = 1;
  bool opened_ = false;
};
