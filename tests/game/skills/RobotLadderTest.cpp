#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/Testing.h"
#include "game/skills/RobotLadder.h"

namespace {

using Mode = RobotLadder::Mode;

struct Ladder : testing::Test {
  void play(int matches, bool won) {
    for (int i = 0; i < matches; ++i) RobotLadder().matchEnded(won);
  }
  void climbToHarder() {
    ladder.playerRose();
    play(20, true);
  }
  // The sums of many robots' levels. Checks the levels of each as well.
  std::set<int> sums(SkillLevels player) {
    std::set<int> seen;
    for (int i = 0; i < 300; ++i) {
      const SkillLevels robot = ladder.nextRobot(player);
      const auto [least, most] = std::minmax({robot.scale, robot.jump, robot.kick, robot.move});
      EXPECT_TRUE(least >= 1 && most <= 10 && most - least <= 4);
      EXPECT_TRUE(ladder.mode() != Mode::Easy || robot.scale <= player.scale);
      seen.insert(robot.scale + robot.jump + robot.kick + robot.move);
    }
    return seen;
  }
  engine::TestApp t;
  RobotLadder ladder;
};

TEST_F(Ladder, GoesFromEasyOverSameToHarderAndBackAtEachNewLevel) {
  play(30, true);
  EXPECT_EQ(ladder.mode(), Mode::Level);
  ladder.playerRose();
  play(9, true);
  play(5, false);
  EXPECT_EQ(ladder.mode(), Mode::Easy);
  play(1, true);
  play(9, false);
  EXPECT_EQ(ladder.mode(), Mode::Same);
  play(1, false);
  EXPECT_EQ(ladder.mode(), Mode::Harder);

  const SkillLevels player{4, 4, 4, 4};
  play(14, true);
  play(3, false);
  EXPECT_EQ(sums(player), std::set{19});
  play(1, true);
  EXPECT_EQ(sums(player), std::set{22});
  play(200, true);
  EXPECT_EQ(sums(player), std::set{32});
  climbToHarder();
  EXPECT_EQ(sums(player), std::set{19});
}

TEST_F(Ladder, MeasuresRobotsByThePlayer) {
  EXPECT_EQ(sums({3, 2, 2, 1}), std::set{8});
  ladder.playerRose();
  EXPECT_EQ(sums({2, 1, 1, 1}), std::set{4});
  EXPECT_EQ(sums({5, 5, 5, 5}), (std::set{10, 11, 12, 13, 14, 15, 16, 17, 18, 19}));
  play(10, true);
  EXPECT_EQ(sums({5, 5, 5, 5}), (std::set{16, 17, 18, 19, 20, 21, 22, 23, 24}));
}

TEST_F(Ladder, DropsPointsThatNoLevelCanTake) {
  climbToHarder();
  EXPECT_EQ(sums({10, 10, 10, 10}), std::set{40});
  ladder.playerRose();
  EXPECT_EQ(sums({.scale = 1, .jump = 10, .kick = 10, .move = 10}), std::set{16});
}

}  // namespace
