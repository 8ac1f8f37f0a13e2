#pragma once

#include "engine/Life.h"
#include "engine/Types.h"
#include "game/page/Input.h"

class PlayerActor;

// What the match stores about a figure, in match units. The match page writes it; the comments say what the figure itself uses.
struct MatchBody {
  int side = 1;            // 1 or 2, set by `init`; picks the skill factors
  bool own = false;        // the user's figure; read by the figure
  float stadiumExtra = 0;  // how much wider the field is on each side; read by the bubble
  Input input{};           // a knock-out releases all buttons

  float x = 0;  // read by the bubble
  float y = 0;
  float vy = 0;
  bool nextPlacementJumps = false;  // the next `setPosition` jumps to another place, so the bubble doesn't trail behind

  bool kickRequest = false;
  bool lowKickRequest = false;
  float kickCooldown = 0;  // frames
  float legAngle = 0;      // degrees
  bool swinging = false;
  int headButt = 0;  // frames left
  bool fireShot = false;
  float damage = 0;  // 0 to 100; the figure adds hits, lets it heal and shows it

  engine::Weak<PlayerActor> clone;  // the goalkeeper, a child of the figure's parent; thaws with the figure
  float cloneX = 0;
  float cloneY = 0;
  float cloneVy = 0;
  float cloneTime = 0;  // seconds left
  bool cloneSizedUp = false;

  // Wasting time in front of one's own goal.
  float areaTime = 0;
  float warnedTime = 0;  // since the warning: counts towards the card
  bool warned = false;
};
