// Small motions that draw the eye.
#pragma once

#include "core/Words.h"

// Each ends the node's running effect of the same kind (size, opacity or tint), and leaves the node visible at full size.
namespace fx {
void popIn(Node* n, float over = 1);                  // grows from nothing to `over` times its size, then to its size
void jump(Node* n, float to = 1.25f);                 // larger at once, and back
void throb(Node* n, float low, float high, float s);  // size, for ever
void pulse(Node* n, int low, int high, float s);      // opacity, for ever
void glow(Node* n, int grey = 160, float s = .25f);   // tint, for ever
void refuse(Node* n);                                 // a sound and two blinks
void unfold(Node* row, int i);                        // the i-th row opens sideways
Node* rays(Node* in, float delay);                    // turning light behind a prize

// Glints that come and go on a picture, for ever.
struct Sparkle {
  Rect area{.1f, .2f, .7f, .6f};  // in fractions of the picture's size
  float pause = .4f;              // the shortest pause between two glints, in seconds
  int opacity = 255;
};
void sparkle(Sprite* on, float size, Sparkle how = {});
}  // namespace fx
