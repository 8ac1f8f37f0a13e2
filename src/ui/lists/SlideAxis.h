// What a finger pushes along one axis: it follows, coasts, and springs back between its ends.
#pragma once

#include "core/Words.h"

struct SlideFeel {
  float over = .15_h;       // how far the finger pulls it past an end
  float keep = .95f;        // of the coasting speed, per frame
  float travel = 10;        // it coasts so many times the move that was pending at the release
  float spring = .8f;       // of the way back to an end, per frame
  float slack = .025_h;     // a finger that has moved farther is no tap any more
  bool mayTremble = false;  // moves there and back again cancel out, in place of adding up
};
inline SlideFeel stripFeel() { return {.1_h, .92f, 6.25f, .8f, .02_h}; }  // of most rows that slide sideways

// The coordinate alone. Everything may be set: `at` where actions move the node too, `pending` for a push.
struct SlideAxis {
  SlideFeel feel{};
  float lo = 0;
  float hi = 0;
  float at = 0;
  float pending = 0;
  float moved = 0;  // by this finger, as `feel` counts it
  bool held = false;

  void grab();
  bool drag(float d);  // true when `moved` passes the slack
  void release();
  void wheel(float notches);  // to its ends and no farther
  void step(float k);         // k = frames(dt)
};

// Its children slide along x, or y: it hears the finger and keeps its own place at `axis.at`. `updates(false)` freezes it.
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
