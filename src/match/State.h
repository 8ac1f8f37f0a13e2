#pragma once

#include <cstdint>
#include <vector>

#include "Rules.h"

namespace match {

// Match times are microseconds. Timers are seconds that count down to 0; one that starts at -1 is idle at -1.
// x grows to the right from the middle of the field, y upwards. Speeds are per step of 1/60 s, in the precise step per second.

enum class Phase : uint8_t { Waiting, Countdown, Play, Pause, Over };  // the pause follows a goal

// Players are 0 and 1 here. For everybody else they are sides 1 and 2, and 0 is no side.
constexpr int sideOf(int player) { return player + 1; }
constexpr int playerOf(int side) { return side == 2; }

inline constexpr double groundY = -45;  // of the feet of a player who stands

// Player 0 starts on the left and defends the left goal.
struct PlayerState {
  double x = 0, y = groundY;  // the feet
  double vy = 0;
  uint8_t buttons = 0;                     // the directions held
  bool kickHigh = false, kickLow = false;  // pressed, not yet tried
  bool jumpQueued = false;                 // pressed while falling, taken at landing
  double kickCooldown = 0;                 // normal step: steps; precise: seconds
  double frozenTime = 0, sizeUpTime = 0, invisibleTime = 0, reverseTime = 0, comaTime = 0, goalSizeTime = 0, cloneTime = 0;
  float goalArea = 0;  // the size of his goal mouth
  bool powershot = false;
  int32_t score = 0;
  int32_t juggles = 0;  // steep headers on his own half
  bool cloneSizeUp = false;
  double cloneX = 0, cloneY = groundY, cloneVy = 0;
  bool wasting = false;  // warned for wasting time
  double wasteTime = 0, warnTime = 0;
  double penaltyDelay = -1;  // from the card to the penalty
  double footOffset = 0;     // normal step: how far the foot is from where it rests
  bool swinging = false;
  int32_t kickCount = 0;                           // normal step: steps left of a head-butt
  double headContactAt = -1, cloneContactAt = -1;  // precise step: when the ball was last touched, seconds
  double swingLeft = -1, kickHitLeft = -1;         // precise step: seconds until a leg swing or a head-butt lands
  double damage = 0;                               // above 100 he is knocked out
  double hitCooldown = 0;
  int32_t breakKicks = 0;  // left to break the ice
  bool operator==(const PlayerState&) const = default;
};

struct State {
  int64_t time = 0;
  Phase phase = Phase::Waiting;
  double phaseTime = 0;
  double clock = 0;  // seconds left
  bool golden = false;
  PlayerState players[2];
  double ballX = 0, ballY = 0, ballVx = 0, ballVy = 0;
  bool ballGrounded = false;      // normal step
  double crossbarContactAt = -1;  // precise step, seconds
  double ballFreezeTime = 0;
  double stuckTime = 0;  // squeezed between the players, counts up
  bool fireball = false;
  bool bombArmed = false;
  uint32_t bombOwner = 0;
  double bombFuse = 0, bombFuseTotal = 0;
  double nextBombTime = 0;
  int32_t lastGoalSide = 0;  // whose goal the last one went into
  uint32_t wasteZone = 0;
  uint8_t kickoffs = 0;
  uint32_t rng = 0;
  bool operator==(const State&) const = default;
};
State initialState(const Rules& rules);

namespace button {
inline constexpr uint8_t left = 1, right = 2, jump = 4, highKick = 8, lowKick = 16;
inline constexpr uint8_t held = left | right, pressed = jump | highKick | lowKick;
}  // namespace button

struct InputEvent {
  int64_t time = 0;
  uint8_t buttons = 0;     // held from now on
  uint8_t actions = 0;     // just pressed
  Item item = Item::None;  // the power to use; such an input's buttons don't count
  uint32_t seq = 0;
  bool operator==(const InputEvent&) const = default;
};

// Each player's inputs, sorted by time; null for none.
struct Inputs {
  const std::vector<InputEvent>* of[2] = {};
};

struct PlayerEvent {
  uint8_t player = 0;
  InputEvent input;
  bool operator==(const PlayerEvent&) const = default;
};

enum class EventKind : uint8_t {
  BallTouched,  // value: bits of `touch`
  KickMissed,
  KickPressed,  // value: bits of `kickKey`
  BallFloor,
  BallWall,
  BallCeiling,
  BallCrossbar,
  BallReleased,  // squeezed between the players, thrown up
  BallFrozen,
  BallUnfrozen,
  ItemUsed,        // value: the item
  ItemRefused,     // value: the item
  EffectEnded,     // value: the item; Freeze, GoalLarge for both goal sizes, MoveReverse, PlayerUp, Invisibility or Clone
  WastingWarning,  // value: 1 shown, 0 withdrawn
  WastingCard,
  WastingPenalty,
  FreezeKick,
  ComaStarted,
  ComaEnded,
  PlayerHit,  // value: 1 head-butt, 0 leg swing
  BombArmed,  // value: the fuse in seconds
  BombExploded,
  Goal,
  Kickoff,  // after a goal
  MatchStarted,
  GoldenGoal,
  MatchOver
};

namespace touch {
inline constexpr uint8_t kick = 1, clone = 2, airborne = 4, powershot = 8;
}

namespace kickKey {
inline constexpr uint8_t high = 1, low = 2;
}

struct Event {
  int64_t time = 0;
  EventKind kind = EventKind::BallTouched;
  int8_t player = -1;  // -1 for none
  uint8_t value = 0;
  bool operator==(const Event&) const = default;
};

bool lastGoal(const Rules& rules, const State& state);  // whether the goal just scored ends the match
float playerScale(const Rules& rules, const State& state, int player);
double exactScale(const Rules& rules, const State& state, int player);  // before it is rounded to a float
float goalAreaY(const State& state, int player);                        // the top of his goal mouth
bool canHitEachOther(const Rules& rules, const State& state);
int clockSeconds(const State& state);  // 255 during golden goal
int countdownDigit(const Rules& rules, const State& state);

}  // namespace match
