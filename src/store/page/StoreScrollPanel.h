// The sliding column of tab buttons at the store's left edge. Its origin lies on that edge, at half the height.
#pragma once

#include <functional>
#include <vector>

#include "StoreTab.h"

class Badge;
class ButtonImage;
class SlideStrip;

class StoreScrollPanel : public Node {
 public:
  explicit StoreScrollPanel(std::function<void(const TabInfo&)> choose);

  static bool covers(Vec2 screen) { return screen.x < 90_u; }
  void wheel(float amount);
  void dimButtons();
  void showCurrent(StoreTab tab);  // the first time the column slides to its top, later to that button
  void updateNewItemBadges();

 protected:
  void update(float dt) override;

 private:
  struct Entry {
    const TabInfo* info;
    ButtonImage* button;
    Badge* badge;
  };

  void makeSureButtonIsVisible(const ButtonImage& button);

  std::vector<Entry> entries_;
  SlideStrip* content_ = nullptr;
  Sprite* scrollBar_ = nullptr;
  bool firstMoveDone_ = false;
};
