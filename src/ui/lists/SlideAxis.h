// What a finger pushes along one axis: it follows, coasts, and springs back between its ends.
#pragma once

#include "core/Words.h"

struct SlideFeel {
  float over = .15_h;       // how far the finger pulls it past an end
  float keep = .95f;        // share of the coasting speed that is left after a frame
  float travel = 10;        // how far it coasts, as a multiple of `pending` at the release
  float spring = .8f;       // share of the way back to an end that is left after a frame
  float slack = .025_h;     // a finger that has moved farther is no tap any more
  bool mayTremble = false;  // moves there and back again cancel out, in place of adding up
};
inline SlideFeel stripFeel() { return {.1_h, .92f, 6.25f, .8f, .02_h}; }  // for rows that slide sideways

// Only the coordinate, without a node. You may set every field: `at` if actions move the node, too, `pending` to push it.
struct SlideAxis {
  SlideFeel feel{};
  float lo = 0;
  float hi = 0;
  float at = 0;
  float pending = 0;
  float moved = 0;  // how far this finger has moved, counted as `feel.mayTremble` says
  bool held = false;

  void grab();
  bool drag(float d);  // true when `moved` passes the slack
  void release();
  void wheel(float notches);  // to its ends and no farther
  void step(float k);         // k = frames(dt)
};

// Adds `amount` to what the wheel has turned, and takes the whole notches out of it, because a touchpad sends parts of one.
int wholeNotches(float& turned, float amount);

// A node that a finger slides along x, or y, with all its children. Each frame it moves to `axis.at`; `updates(false)` freezes it.
class SlideStrip : public Node {
 public:
  explicit SlideStrip(SlideFeel feel, bool alongY = false);

  SlideAxis axis;
  std::function<bool(Vec2 screen)> takes{};  // where a drag may begin; without it, anywhere

 protected:
  void update(float dt) override;

 private:
  bool began(const Touch& touch);
  void moved(const Touch& touch);
  void ended(const Touch& touch);

  bool alongY_;
  int finger_ = -1;
};
