// Whole matches through the real step. A second computer player takes the human's controls.
#include "PlayedMatch.h"

namespace {

constexpr int strongest = 10, weakest = 1;
constexpr float standsStill = -1;

struct Pairing {
  const char* name;
  int difficulty;
  float humanMistakes;
  int humanSide;
};
void PrintTo(const Pairing& pairing, std::ostream* out) { *out << pairing.name; }

class Strength : public testing::TestWithParam<Pairing> {};

TEST_P(Strength, TheBetterOneWinsAndTheBotKeepsPlaying) {
  const Pairing& pairing = GetParam();
  PlayedMatch t;
  for (;;) {  // starts again until the player gets the wanted side, which is drawn at random
    t.begin({.difficulty = pairing.difficulty, .rules = {.length = 240}});
    if (t.match().context.mySide == pairing.humanSide) break;
    t.open("Modes");
  }
  Autopilot human(t.match(), pairing.humanMistakes);
  float longestWithoutBall = 0;
  ASSERT_TRUE(t.until(
      [&] {
        if (pairing.humanMistakes != standsStill) human.step([&](Button button, bool down) { t.hold(KeyAction(button), down); });
        longestWithoutBall = std::max(longestWithoutBall, t.match().computer.offlineAI->sinceBotTouch / 60);
        return t.match().context.matchOver;
      },
      600));
  SCOPED_TRACE(sformat("bot %i, human %i", t.rivalGoals(), t.ownGoals()));
  const int botsLead = t.rivalGoals() - t.ownGoals();
  EXPECT_GE(pairing.humanMistakes == 0 ? -botsLead : botsLead, 3);
  EXPECT_LT(longestWithoutBall, 40);
}

INSTANTIATE_TEST_SUITE_P(Bot, Strength,
                         testing::Values(Pairing{"StrongestOnTheRight", strongest, 1, 1}, Pairing{"StrongestOnTheLeft", strongest, 1, 2},
                                         Pairing{"WeakestAgainstTheBestL", weakest, 0, 1}, Pairing{"WeakestAgainstTheBestR", weakest, 0, 2},
                                         Pairing{"WeakestAgainstAStatueL", weakest, standsStill, 1},
                                         Pairing{"WeakestAgainstAStatueR", weakest, standsStill, 2}));

}  // namespace
