#pragma once

#include <cstdint>

#include "engine/Life.h"
#include "engine/Types.h"

class PlayerActor;

// The five controls of one figure. The match step clears the kicks and the jump after use.
struct Input {
  float frameTime = 0;  // of the current display frame
  bool left = false;
  bool right = false;
  bool kick = false;
  bool kick2 = false;  // the low kick
  bool jump = false;

  uint8_t getByte() const { return uint8_t(left | right << 1 | jump << 2 | kick << 3 | kick2 << 4); }
  float getSpeed() const { return left ? -2.5f : right ? 2.5f : 0; }
  bool isMoving() const { return left || right; }
  bool isKicking() const { return kick || kick2; }
  void resetMovement() { left = right = jump = false; }
  void reset() { *this = {.frameTime = frameTime}; }
  Input copy() const { return *this; }
};

// What the match keeps about a figure, in match units. The scene writes it; the figure itself touches only what is marked.
struct MatchBody {
  int side = 1;            // 1 or 2, set by `init`; picks the skill factors
  bool own = false;        // the user's figure; read by the figure
  float stadiumExtra = 0;  // how much wider the field is on each side; read by the bubble
  Input input{};           // released by a knock-out

  float x = 0;  // read by the bubble
  float y = 0;
  float vy = 0;
  float speed = 0;                  // running
  bool nextPlacementJumps = false;  // the next `setPosition` is no movement: the bubble doesn't trail behind

  bool kickRequest = false;
  bool lowKickRequest = false;
  float kickCooldown = 0;  // frames
  float legAngle = 0;      // degrees
  bool swinging = false;
  int headButt = 0;  // frames left
  bool fireShot = false;
  float damage = 0;  // 0 to 100; the figure adds hits, lets it heal and shows it

  engine::Weak<PlayerActor> clone{};  // the goalkeeper, a child of the figure's parent; thaws with the figure
  float cloneX = 0;
  float cloneY = 0;
  float cloneVy = 0;
  engine::Vec2 clonePost{};
  float cloneTime = 0;  // seconds left
  bool cloneSizedUp = false;

  // Wasting time in front of one's own goal.
  float areaTime = 0;
  float warnedTime = 0;  // since the warning: counts towards the card
  bool warned = false;
};
