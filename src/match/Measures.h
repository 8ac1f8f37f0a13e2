#pragma once

#include <cstdint>

// The numbers that several sources of the match share. Lengths are field units, speeds are per normal step.
namespace match {

constexpr int64_t normalStepUs = 16667;
constexpr int64_t preciseStepUs = 4000;
constexpr double stepsPerSecond = 60;   // normal ones
constexpr double ballRate = 38.25;      // how far a ball with a speed of 1 flies in a second
constexpr double roundingSlack = 1e-9;  // rounding error that a used-up time or length may still hold
constexpr double timerSlack = 0.001;    // an effect or a fuse with fewer seconds left is over
constexpr double pi = 3.141592653589793;

// Each x is the distance from the middle of a field without extra width.
constexpr double startX = 150;
constexpr double barFrontX = 210;
constexpr double goalLineX = 221;
constexpr double keeperX = 225;
constexpr double wallX = 245;
constexpr double openEdgeX = 230;  // how far anyone may walk towards his goal
constexpr double keptEdgeX = 190;  // with a clone in it
constexpr float ceilingY = 150;
constexpr double floorY = -60;  // of the centre of a ball of the usual size
constexpr double kickOffY = 100;
constexpr double usualBallRadius = 10;

// Only a ball that is farther out and lower than this can touch a bar.
constexpr double nearBarX = 180;
constexpr double nearBarY = 120;

// A template, because a float has other last bits than a double, and the match needs both.
template <class Real>
constexpr Real barHeight(Real goalArea) {
  return goalArea * 120 - 83;
}

constexpr double walkSpeed = 2.5;
constexpr double jumpSpeed = 6;
constexpr double playerGravity = 0.4;
constexpr double lateFallSpeed = 4;  // a jump pressed in a faster fall is kept for the landing
constexpr double bodyWidth = 35;     // times his scale
constexpr double sizeUpGain = 1.5;   // added to his scale

constexpr float largeGoal = 1.5;
constexpr float smallGoal = 0.5;
constexpr double plusSeconds = 30;  // of extra time
constexpr double blastRadius = 100;

// Time wasting. Places are as the player sees them, who attacks to the right. Times are seconds.
constexpr int wasteZoneX = -150;
constexpr uint32_t wasteZones = 61;  // each kick-off draws by how much the zone is longer: 0 to 60
constexpr double nobodyNearX = -100;
constexpr double warnedAfter = 6;
constexpr double pardonedBelow = 3;
constexpr double cardAfter = 4;
constexpr double penaltyAfter = 1.5;  // from the card
constexpr double penaltySeconds = 10;

// The factor on a player's gravity: who jumps harder also falls faster.
constexpr double weightOf(float jumpSkill) {
  const double root = (jumpSkill - 1.0) * 0.5 + 1;
  return root * root;
}

}  // namespace match
