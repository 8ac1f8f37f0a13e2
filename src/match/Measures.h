#pragma once

#include <cstdint>

// The numbers that several sources of the match share. Lengths are field units, speeds are per normal step.
namespace match {

constexpr int64_t normalStepUs = 16667;
constexpr int64_t preciseStepUs = 4000;
constexpr double stepsPerSecond = 60;   // normal ones
constexpr double ballRate = 38.25;      // how far a ball with a speed of 1 flies in a second
constexpr double roundingSlack = 1e-9;  // what sums may leave of a time or a length that is used up
constexpr double timerSlack = 0.001;    // an effect or a fuse with fewer seconds left is over
constexpr double pi = 3.141592653589793;

// Each x is the distance from the middle of a field without extra width.
constexpr double startX = 150;
constexpr double barFrontX = 210;
constexpr double keeperX = 225;
constexpr double floorY = -60;  // of the centre of a ball of the usual size
constexpr double kickOffY = 100;
constexpr double usualBallRadius = 10;
constexpr uint32_t wasteZones = 61;  // each kick-off draws how far time wasting reaches into the field

// As a float it has other last bits than as a double, and the match needs both.
template <class Real>
constexpr Real barHeight(Real goalArea) {
  return goalArea * 120 - 83;
}

constexpr double walkSpeed = 2.5;
constexpr double jumpSpeed = 6;
constexpr double lateFallSpeed = 4;  // a jump pressed in a faster fall is kept for the landing
constexpr double bodyWidth = 35;     // times his scale
constexpr double sizeUpGain = 1.5;   // added to his scale
constexpr double penaltySeconds = 10;

// The factor on a player's gravity: who jumps harder also falls faster.
constexpr double weightOf(float jumpSkill) {
  const double root = (jumpSkill - 1.0) * 0.5 + 1;
  return root * root;
}

}  // namespace match
