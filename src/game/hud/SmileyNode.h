#pragma once

#include <array>
#include <functional>
#include <vector>

#include "core/Words.h"
#include "ui/lists/SlideAxis.h"

class ButtonImage;

// The emote button of a match and the row of emotes that it slides in from the top edge, the most used first.
// Add it at the centre of the frame.
class SmileyNode : public Node {
 public:
  SmileyNode();
  void onOpen(Fn fn) { opened_ = std::move(fn); }
  void onClose(Fn fn) { closed_ = std::move(fn); }
  void onSelect(std::function<void(int emote)> fn) { selected_ = std::move(fn); }
  void onWrite(Fn fn) { write_ = std::move(fn); }  // the keyboard icon
  void dimWriting(bool on);                        // shows that the player can't write now

  void openSmileyPanel();
  void closeSmileyPanel();
  void toggle();
  void send(int emote);
  void sendAt(int position);    // in the row
  void scrollUpdate(float dt);  // every frame
  static bool isDisabled(int emote);

  void buttonToLeft();
  void buttonToRight();
  void showButton();
  void hideButton();
  void setButtonVisible(bool on);

  bool disabled = false;  // in cups, in the tutorial and for spectators: nothing here does anything
  bool panelOpen = false;
  bool buttonOnLeft = false;
  bool missionPending = false;  // the next emote counts for the daily mission

 private:
  void addPanel();
  void addRow();
  ButtonImage* addItem(const std::string& picture, float height);
  ButtonImage* addEmote(int emote);
  void getUseCounts();
  void saveUseCounts() const;
  void setPressFilters();
  bool ready() const;  // neither disabled nor sliding
  void placeButton(bool onLeft, float y);
  float buttonSide() const;
  bool touchBegan(const Touch& touch);

  ButtonImage* smileyButton_ = nullptr;
  Node* writeIcon_ = nullptr;
  Node* panelHolder_ = nullptr;
  Sprite* panelSprite_ = nullptr;
  Node* strip_ = nullptr;
  std::array<int, 10> useCounts_{};
  std::vector<int> row_;  // the emotes from left to right
  Fn opened_, closed_, write_;
  std::function<void(int)> selected_;
  SlideAxis scroll_{};  // the strip's x
  bool firstOpen_ = true;
};
