// What the computer opponent knows of the match, and what it wants in return.
#pragma once

#include <set>
#include <vector>

#include "core/MatchSetup.h"
#include "engine/Types.h"
#include "game/local/Pitch.h"
#include "match/Rules.h"

// Written by the match before each step. World units: x to the right from the centre, speeds per step.
struct BotView {
  // ---- Once a match
  engine::Vec2 stadiumExtra{};  // added to each half of a large stadium
  int humanSide = 0;            // 1 defends the left goal, 2 the right one
  std::set<RoomFeature> features{};
  bool tutorial = false;
  float mistake = 0;      // 0 plays best, 1 worst
  bool handicap = false;  // against beginners: its jumps come even later than `mistake` makes them

  // ---- Clock and score
  float secondsLeft = noTimeLimit;
  int score1 = 0, score2 = 0;

  // ---- Ball
  float ballX = 0, ballY = 0, ballVX = 0, ballVY = 0;
  bool fireBall = false;

  // ---- Figures
  float scale1 = 0, scale2 = 0;
  float humanX = 0, humanY = 0;  // while invisible: where it was last seen, on the ground
  bool humanFrozen = false, humanSizedUp = false, humanInvisible = false;
  bool humanCloneOrBallFaded = false;
  unsigned humanItemCount = 0;  // powers taken into the match
  float botX = 0, botY = 0;
  bool botFrozen = false, botSizedUp = false, botInvisible = false, botReversed = false, botFainted = false;
  bool botHasClone = false;
  bool botWarned = false;  // by the referee, for staying in its own area

  // ---- Goals
  float botGoalScale = 0, humanGoalScale = 0;
  bool botGoalBig = false, humanGoalSmall = false;

  // ---- The state of play
  bool advantage = false;    // a power or the referee favours the bot, or its own goal is large
  bool itemsWindow = false;  // the ball is in play, with plain goals and no giant, fire shot or hindered human

  // ---- Events: set by the match, used up by the bot
  float sinceBotTouch = 0;   // steps; 0 at each kick, and each header in the air
  bool hitBack = false;      // the human has just hit the bot, so it kicks back
  bool jamReleased = false;  // a ball wedged between the two was lifted

  bool has(RoomFeature feature) const { return features.contains(feature); }
  // Mirrors an x or a speed if the bot attacks to the left, so that it always attacks towards larger x. Its own half is below 0.
  float forward(float x) const { return humanSide == 2 ? x : -x; }
  float goalLine() const { return ::goalLine + stadiumExtra.x; }
  bool mustAttack() const;
  bool ballIsAbovePlayerGoal() const;  // it lies on top of the human's goal
  bool ballIsGoingForGoal() const;     // towards the upper part of the bot's own goal
};

// The keys that the bot presses in this step.
struct BotKeys {
  bool intentLeft = false, intentRight = false, intentJump = false, intentKick = false, intentLowKick = false;
  bool ballControl = false;  // it dribbles with its head, and the match helps its headers along
};

// The bot's super powers.
struct BotItems {
  std::vector<match::Item> stock{};  // given by the match; one goes with each use
  match::Item itemToUse{};
  bool useItemNow = false;  // the match uses `itemToUse` and clears this
};

// Why the bot wants to show an emote.
enum class BotSmiley { spontaneous, scored, conceded, reply };
