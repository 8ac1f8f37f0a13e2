#pragma once

#include <functional>
#include <string>

#include "core/Words.h"
#include "engine/Texture.h"

// The button of all screens: a picture that pops a little while pressed, makes a sound, and reports the press.
// Its `size()` follows the picture, so `box()` is its surface; tint, opacity and flip belong to its `image`.
class ButtonImage : public Node {
 public:
  using Callback = std::function<void(ButtonImage*)>;
  ButtonImage();
  explicit ButtonImage(Art picture);

  ButtonImage* init(Art rest);
  ButtonImage* init(std::string file, Rect rest, Rect pressedR);  // regions of one sheet
  void changeTexture(Art rest) { init(std::move(rest)); }
  void changeTexture(std::string file, Rect rest, Rect pressedR) { init(std::move(file), rest, pressedR); }
  void setTexture(Art art);          // keeps the picture's scale; after a press the region given to `init` shows again
  void setTextureRect(Rect region);  // shown at once, and while pressed

  void fitWH(float w, float h);
  void fitW(float w);
  void fitH(float h);
  void width(float w);
  void height(float h);
  void pictureAnchor(Vec2 a);  // the point of the picture that lies on the button's place

  void onTap(Callback fn) { tapped_ = std::move(fn); }
  void onPress(Callback fn) { pressed_ = std::move(fn); }
  void onRelease(Callback fn) { released_ = std::move(fn); }
  void onHold(Callback fn) { held_ = std::move(fn); }  // after half a second; no tap follows
  void onHover(Callback fn) { hovered_ = std::move(fn); }
  void onPressFilter(std::function<bool(ButtonImage*)> fn) { filter_ = std::move(fn); }

  void setPriority(int priority);
  void disable();  // for good
  void cancelTouch();
  bool isVisible() const { return shown(); }
  void setOpacity(int value);
  int getOpacity() const { return opacity_; }
  bool covers(Vec2 own) const;

  bool disabled = false;
  bool pressed = false;
  float pressScale = 1;  // below 1 for a smaller pop
  bool cancelOnDrag = false;
  bool noPressScale = false;
  bool noTapSound = false;  // the press still sounds
  bool soundOn = true;
  Node* holder = nullptr;  // the parent of everything visible; a press scales it
  Sprite* image = nullptr;
  Node* extraHitNode = nullptr;  // can be pressed, too
  Vec2 touchPoint{};             // where the latest touch began, in own space

 protected:
  void update(float dt) override;

 private:
  void pictureChanged();
  bool began(const Touch& touch);
  void moved(const Touch& touch);
  void ended(const Touch& touch);

  Callback tapped_, pressed_, released_, held_, hovered_;
  std::function<bool(ButtonImage*)> filter_;
  Rect restRect_{}, pressedRect_{};
  float holdTime_ = 0;
  int opacity_ = 255, activeTouch_ = -1;
};
