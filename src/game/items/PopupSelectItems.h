#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/popups/PopupBase.h"

struct FGameItemInfo;
class PowerGrid;
class PowerPick;

// Gives the player fifteen seconds before a match to pick, and buy, the super powers to take along.
// The match page makes one with `(new PopupSelectItems)->setUp()`, opens it for each match, and it goes with the page.
class PopupSelectItems : public PopupBase {
 public:
  PopupSelectItems();
  ~PopupSelectItems() override;
  PopupSelectItems* setUp();
  void onContinue(Fn callback) { continueCallback_ = std::move(callback); }  // at every closing, before `onClose`

  std::vector<std::string> selectedItems;  // in the order in which they were picked; filled when the popup closes

 protected:
  void build() override;
  void step(float dt) override;
  void closed() override;

 private:
  void addFixedParts();
  void addBalances();
  void fetchStock(Fn taken);
  void loaded();
  bool onAdd();  // false, and an alert, when no slot is free
  void tapped(const FGameItemInfo& power);
  void buy(const FGameItemInfo& power);
  void bought(const std::string& key);
  void setWaiting(bool waiting);

  std::unique_ptr<PowerPick> pick_;
  Fn continueCallback_;
  engine::Weak<PopupBase> prompt_;  // the latest that it has opened
  PowerGrid* grid_ = nullptr;
  Sprite* loadingSprite_ = nullptr;
  Label* timerLabel_ = nullptr;
  float timeLeft_ = 0;
  bool stockKnown_ = false;
};
