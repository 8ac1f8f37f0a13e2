#pragma once

// The measures of the pitch, in field units: one of them is drawn as one 320th of the frame's height. x counts from the
// middle. Side 1 defends the left goal.
inline constexpr float floorLevel = -60;  // of a ball that rolls
inline constexpr float standY = -45;      // of a figure that stands
inline constexpr float goalLine = 221;    // in the standard stadium
inline constexpr float stepSeconds = 1 / 60.f;

inline constexpr float giantGrowth = 1.5f;   // added to the scale of a figure that is sized up
inline constexpr int extraTimeSeconds = 30;  // what that power adds to the clock

inline float crossbarHeight(float goalScale) { return 120 * goalScale - 83; }

inline int otherSide(int side) { return side == 1 ? 2 : 1; }
inline float forward(int side) { return side == 2 ? -1 : 1; }  // the way in which that side attacks
