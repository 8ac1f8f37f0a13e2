#include "RobotLadder.h"

#include <algorithm>

#include "engine/Random.h"

namespace {
constexpr int robotsPerRung = 10;
constexpr int winsPerRaise = 15;
constexpr int percentPerRaise = 20;
constexpr int widestLag = 3;
}  // namespace

RobotLadder::Mode RobotLadder::mode() const {
  if (easyLeft_ > 0) return Mode::Easy;
  if (sameLeft_ > 0) return Mode::Same;
  return harder_ ? Mode::Harder : Mode::Level;
}

// How many levels to spread over the robot's four skills, which all start at level 1.
int RobotLadder::pointsToSpend(int playerSum) const {
  using engine::roll;
  switch (mode()) {
    case Mode::Easy:
      return playerSum - 1 - roll(10) > 4 ? playerSum - 5 - roll(10) : 0;
    case Mode::Same:
      return playerSum + roll(9) > 8 ? playerSum + roll(9) - 8 : 0;
    case Mode::Harder: {
      const int raises = std::min(harderWins_ / winsPerRaise + 1, 100 / percentPerRaise);
      return playerSum + playerSum * raises * percentPerRaise / 100 - 4;
    }
    case Mode::Level:
      break;
  }
  return playerSum - 4;
}

SkillLevels RobotLadder::nextRobot(const SkillLevels& player) const {
  constexpr size_t size = 0;  // its place in `levels`
  std::array levels{1, 1, 1, 1};
  const bool easy = mode() == Mode::Easy;
  const bool harder = mode() == Mode::Harder;
  auto canRise = [&](size_t i) {
    if (easy && i == size && levels[i] >= player.scale) return false;
    return levels[i] < topSkillLevel && std::ranges::min(levels) >= levels[i] - widestLag;
  };
  auto anyCanRise = [&] { return canRise(0) || canRise(1) || canRise(2) || canRise(3); };

  int points = pointsToSpend(player.scale + player.jump + player.kick + player.move);
  while (points > 0 && anyCanRise()) {
    auto i = size_t(engine::roll(4));
    // Size counts most in a match: harder robots seek it, easy ones avoid it.
    if ((harder && i != size) || (easy && i == size)) i = size_t(engine::roll(4));
    if (!canRise(i)) continue;
    ++levels[i];
    --points;
  }
  return {.scale = levels[size], .jump = levels[1], .kick = levels[2], .move = levels[3]};
}

void RobotLadder::playerRose() { easyLeft_.set(robotsPerRung); }

void RobotLadder::matchEnded(bool won) {
  StoreTogether together;
  switch (mode()) {
    case Mode::Easy:
      if (won) easyLeft_.add(-1);
      if (easyLeft_ == 0) sameLeft_.set(robotsPerRung);
      break;
    case Mode::Same:
      sameLeft_.add(-1);
      if (sameLeft_ > 0) break;
      harder_.set(true);
      harderWins_.set(0);
      break;
    case Mode::Harder:
      if (won) harderWins_.add(1);
      break;
    case Mode::Level:
      break;
  }
}
