#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>
#include <limits>
#include <string_view>
#include <type_traits>

namespace match {

// The powers. Append new ones, because packets carry their numbers.
enum class Item : uint8_t {
  None,
  Freeze,
  GoalLarge,
  GoalSmall,
  MoveReverse,
  PlayerUp,
  Invisibility,
  Clone,
  BallFreeze,
  PlusTime,
  Powershot,
  ExplodeBall
};
// The names of the powers, without `None` and in the same order, as the server, the store and all settings spell them.
inline constexpr std::array itemNames{"freeze", "goallarge",  "goalsmall", "movereverse", "playerup",   "invisibility",
                                      "clone",  "ballfreeze", "plustime",  "powershot",   "explodeBall"};
Item itemFromName(std::string_view name);
const char* itemName(Item item);

struct Skills {
  float scale = 1, kick = 1, move = 1, jump = 1;
  bool operator==(const Skills&) const = default;
};

// The rules of one match. Host and clients hold identical copies.
struct Rules {
  int32_t length = 90;  // seconds
  float goalArea = 1;
  bool continuousPowershot = false;
  bool bomb = false;  // bombs arm themselves
  bool goldenGoal = false;
  int32_t bombMin = 3, bombMax = 9;       // the fuse, seconds
  float extraWidth = 0, extraHeight = 0;  // the width is added on each side
  Skills skills[2] = {Skills{}, Skills{}};
  uint32_t seed = 1;
  int64_t waitUs = 3'000'000, countdownUs = 4'000'000;
  bool precise = false;  // steps of 4 ms, inputs and contacts at their own moments
  float ballGravity = 1, ballSpeed = 1, ballBounce = 1, ballSize = 1;
  int32_t goalLimit = 0;  // 0 for none
  bool timed = true;
  uint16_t powers = 0xFFFF;  // bit n allows item n
  float powerSeconds = 10;
  bool timeWasting = true;
  bool hits = true;  // players can knock each other out
  bool operator==(const Rules&) const = default;
};

int64_t stepUs(const Rules& rules);
double gameBallSpeed(const Rules& rules, double v);  // converts a speed of a State to one per normal step
double gamePlayerSpeed(const Rules& rules, double v);
double ballGrowth(const Rules& rules);             // added to the ball's radius of 10
double grownReach(const Rules& rules, double r2);  // a squared contact radius, widened by the ball's growth
bool powerAllowed(const Rules& rules, Item item);

template <class T>
T numberAs(double v) {
  // A server may write the bits of an unsigned number as a signed one.
  if constexpr (std::is_unsigned_v<T>) return T(int64_t(std::clamp(v, -9e15, 9e15)));
  return T(std::clamp(v, double(std::numeric_limits<T>::lowest()), double(std::numeric_limits<T>::max())));
}

// From the server's "sim" object, through any reader that has text(key), real(key, other), flag(key, other) and array(key).
template <class Json>
Rules rulesFromJson(const Json& sim) {
  Rules rules;
  auto number = [](const Json& from, const char* key, auto& field) {
    // Ignore a number that was sent as text. This reader might accept "60", but the other participants don't, and all need the same rules.
    if (!from.text(key).empty()) return;
    field = numberAs<std::remove_reference_t<decltype(field)>>(from.real(key, field));
  };
  auto flag = [&](const char* key, bool& field) { field = sim.flag(key, field); };
  number(sim, "length", rules.length);
  number(sim, "goalArea", rules.goalArea);
  flag("continuousPowershot", rules.continuousPowershot);
  flag("bomb", rules.bomb);
  flag("goldenGoal", rules.goldenGoal);
  number(sim, "bombMin", rules.bombMin);
  number(sim, "bombMax", rules.bombMax);
  number(sim, "extraWidth", rules.extraWidth);
  number(sim, "extraHeight", rules.extraHeight);
  number(sim, "seed", rules.seed);
  flag("precise", rules.precise);
  number(sim, "ballGravity", rules.ballGravity);
  number(sim, "ballSpeed", rules.ballSpeed);
  number(sim, "ballBounce", rules.ballBounce);
  number(sim, "ballSize", rules.ballSize);
  number(sim, "goalLimit", rules.goalLimit);
  flag("timed", rules.timed);
  number(sim, "powers", rules.powers);
  number(sim, "powerSeconds", rules.powerSeconds);
  flag("timeWasting", rules.timeWasting);
  flag("hits", rules.hits);
  Skills* skills = rules.skills;
  for (const Json& one : sim.array("skills")) {
    if (skills == std::end(rules.skills)) break;
    number(one, "scale", skills->scale);
    number(one, "kick", skills->kick);
    number(one, "move", skills->move);
    number(one, "jump", skills->jump);
    ++skills;
  }
  return rules;
}

}  // namespace match
