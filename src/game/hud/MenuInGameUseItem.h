#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/Words.h"

class ButtonImage;

// The power button at the right edge of a match and the fan of powers behind it. Late in a match, when all are used, it may
// offer more for diamonds. Add it at the centre of the frame.
class MenuInGameUseItem : public Node {
 public:
  MenuInGameUseItem();
  void onCanUse(std::function<bool(std::string power)> fn) { canUse_ = std::move(fn); }
  void onItemUsed(std::function<void(std::string power, int diamonds)> fn) { itemUsed_ = std::move(fn); }
  void onOpen(Fn fn) { opened_ = std::move(fn); }
  void onClose(Fn fn) { closed_ = std::move(fn); }

  void setSelected(std::vector<std::string> powers) { selected_ = std::move(powers); }  // shows from the next `reset` on
  const std::vector<std::string>& selected() const { return selected_; }
  void reset(bool withPrices = false);
  void open();  // not while the control is hidden
  void close();
  bool isOpen() const { return open_; }
  bool canOpen() const { return used_.size() < selected_.size(); }
  int powersLeft() const { return canOpen() ? int(selected_.size() - used_.size()) : 0; }
  void showButton();
  void hideButton();

  void pressButton();
  void useItem(int i);
  void useSlot(int slot);  // 0 top, 1 middle, 2 bottom; also while the fan is closed
  void restoreItem(const std::string& power);

  void showDiamondItems(int secondsLeft, int userScore, int opponentScore);  // call it at every step; makes an offer now and then
  void displayDiamondItems(bool leading, int count);
  void determineDiamondItems(bool leading, int count);  // selects the powers of an offer
  bool offerActive() const { return offerActive_; }

 private:
  struct Power {
    std::string name;
    ButtonImage* button = nullptr;
    int slot = -1;  // its place in the fan; -1: waits for one
    bool spent = false;
    int price = 0;
    Node* tag = nullptr;  // only in an offer
  };
  void addPower(const std::string& name, bool withPrice);
  Power* holderOf(int slot);
  void fillFreeSlots();
  void showItem(const Power& power);
  void showPrice(Power& power);
  bool pay(Power& power);
  void killPowerButton(Power& power);
  void flashButton();
  void removeFlash();
  bool usable() const;

  std::vector<std::string> selected_, used_;
  std::vector<Power> powers_;
  Node* panel_ = nullptr;
  Node* fan_ = nullptr;
  ButtonImage* powerButton_ = nullptr;
  Sprite* flash_ = nullptr;
  std::function<bool(std::string)> canUse_;
  std::function<void(std::string, int)> itemUsed_;
  Fn opened_, closed_;
  bool offerEnabled_ = true;  // this match may bring an offer
  bool offerActive_ = false;
  int offerCheckCount_ = 0;
  bool open_ = false;
  bool buttonShown_ = false;
};
