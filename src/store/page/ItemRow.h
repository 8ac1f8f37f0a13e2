// The row of tiles on its endless belt. It follows the finger, coasts, and comes to rest with one tile in the centre, which is its
// origin. Only the tiles in view exist, so a long row costs no more than a short one.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "StoreTab.h"

class ItemRow : public Node {
 public:
  ItemRow();

  void show(std::unique_ptr<TabTiles> tiles, float beltY);
  void refill();  // makes the tiles in view anew, and reports the offer again
  void stopMoving();
  void settle();  // ends any motion, and takes the focused tile to the centre
  void onWheel(float amount);
  void bringToCentre(int position);  // at once
  int nearestNew(int side) const;    // to the left (-1) or right (1) of the centre; -1 = none
  Node* focusedTile() const;

  std::function<void(const StoreOffer&)> onItemSelected;

 protected:
  void update(float dt) override;

 private:
  static constexpr int none = -1;
  struct Drag {
    int finger = none;
    bool moving = false;  // no tap any more
    float distance = 0;
    float velocity = 0;  // pixels per second
    double lastMove = 0;
  };

  bool began(const Touch& touch);
  void moved(const Touch& touch);
  void letGo(const Touch& touch, bool mayTap);
  bool reaches(const Touch& touch) const;

  void glide(float k);
  void shift(float dx);
  void layOut();
  void focus(int position);
  int count() const { return tiles_ ? tiles_->count() : 0; }
  int nearest() const;
  float xOf(int position) const;

  std::unique_ptr<TabTiles> tiles_;
  std::map<int, Node*> inView_;
  Node* belt_ = nullptr;
  Node* itemContainer_ = nullptr;
  float beltWidth_ = 0;
  double travelled_ = 0;  // how far the first tile lies left of the centre; single precision would not settle in a long row
  int focused_ = none;

  Drag drag_;
  float turned_ = 0;   // by the wheel, less than a notch
  float inertia_ = 0;  // pixels per frame
  int direction_ = 0;  // in which the tiles last moved; 0 = at rest
  int target_ = none;  // the tile that the wheel or a tap has chosen
};
