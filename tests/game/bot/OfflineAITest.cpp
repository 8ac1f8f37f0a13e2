#include <gtest/gtest.h>

#include <optional>

#include "app/GameApp.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "engine/Random.h"
#include "engine/Testing.h"
#include "game/bot/OfflineAI.h"
#include "game/skills/Api.h"

namespace {

using enum match::Item;
using Powers = std::vector<match::Item>;

// The bot defends the right goal, unless a test says otherwise, and the ball lies still in the middle.
struct Bot : testing::Test {
  Bot() { enter(0); }
  void enter(float mistake, int humanSide = 1) {
    bot.emplace();
    bot->humanSide = humanSide;
    bot->setMistakeFrequency(mistake);
    bot->scale1 = bot->scale2 = bot->botGoalScale = bot->humanGoalScale = 1;
    bot->botX = bot->forward(-150);
    bot->humanX = bot->forward(150);
    bot->botY = bot->humanY = -45;
    bot->ballY = -60;
    bot->reset();
  }
  void wait(int steps) {
    while (steps--) bot->step(1);
  }
  // The powers that the bot uses within `steps` steps.
  Powers powersWithin(int steps) {
    Powers used;
    while (steps--) {
      bot->step(1);
      if (bot->useItemNow) used.push_back(bot->itemToUse);
    }
    return used;
  }
  bool pressesAnything() const { return bot->intentLeft || bot->intentRight || bot->intentJump || bot->intentKick || bot->intentLowKick; }

  GameApp app;
  engine::TestApp t{app, {.pictures = false}};
  std::optional<OfflineAI> bot;
};

TEST_F(Bot, PlaysTheSameFromEitherSide) {
  // A ball that flies and bounces about, seen by a bot on the left and by its mirror image.
  auto keysAs = [this](int humanSide) {
    engine::seedRandom(5);
    enter(.4f, humanSide);
    std::vector<int> keys;
    for (int i = 0; i < 3000; ++i) {
      const float time = float(i) / 60;
      bot->ballX = bot->forward(200 * std::sin(time));
      bot->ballVX = bot->forward(3.3f * std::cos(time));
      bot->ballY = -60 + 90 * std::abs(std::sin(time * 1.7f));
      bot->ballVY = 3 * std::cos(time * 3.4f);
      bot->step(1);
      const float run = float(bot->intentRight - bot->intentLeft);
      bot->botX += 2.5f * run;
      keys.push_back(int(bot->forward(run)) * 8 + bot->intentJump * 4 + bot->intentKick * 2 + bot->intentLowKick);
    }
    return keys;
  };
  wait(800);  // both runs need the same random numbers, and the bot's emotes draw some only after 12 seconds
  const auto left = keysAs(2);
  EXPECT_EQ(left, keysAs(1));
  EXPECT_GT(std::set(left.begin(), left.end()).size(), 5u);
}

TEST_F(Bot, WaitsAtTheKickOffAndThenRunsForTheBall) {
  for (int i = 0; i < 10; ++i) {
    bot->step(1);
    EXPECT_FALSE(pressesAnything());
  }
  wait(11);
  EXPECT_TRUE(bot->intentLeft);
}

TEST_F(Bot, IsFooledByReversedControlsForASecond) {
  wait(20);
  bot->botReversed = true;
  wait(59);
  EXPECT_TRUE(bot->intentRight);
  wait(1);
  EXPECT_TRUE(bot->intentLeft);
}

TEST_F(Bot, KicksItselfOutOfTheIceAndLiesStillWhenKnockedOut) {
  wait(20);
  bot->botFrozen = true;
  for (int i = 1; i < 60; ++i) {
    bot->step(1);
    EXPECT_FALSE(bot->intentLeft || bot->intentRight || bot->intentJump);
    EXPECT_EQ(bot->intentKick || bot->intentLowKick, i >= 20) << i;
  }
  bot->botFainted = bot->hitBack = true;
  bot->step(1);
  EXPECT_FALSE(pressesAnything());
}

TEST_F(Bot, KicksFromFartherAwayAfterTenSecondsWithoutTheBall) {
  wait(20);
  bot->botX = bot->forward(100);
  bot->ballX = bot->forward(142);
  bot->ballY = bot->botY;
  for (float since : {0.f, 601.f}) {
    bot->sinceBotTouch = since;
    for (int i = 0; i < 5; ++i) {
      bot->step(1);
      EXPECT_EQ(bot->intentKick || bot->intentLowKick, since > 0);
    }
  }
}

TEST_F(Bot, CountsGoalsForTheRightSide) {
  for (int humanSide : {1, 2}) {
    enter(0, humanSide);
    GameManager::setEncryptedData("p1Score", 0);
    GameManager::setEncryptedData("p2Score", 0);
    bot->scoredGoal();
    for (int i = 0; i < 2; ++i) bot->lostGoal();
    EXPECT_EQ(humanSide == 1 ? bot->score1 : bot->score2, 2);
    EXPECT_EQ(humanSide == 1 ? bot->score2 : bot->score1, 1);
    bot->secondsLeft = 15;
    EXPECT_FALSE(bot->mustAttack());
    bot->secondsLeft = 14;
    EXPECT_TRUE(bot->mustAttack());
    bot->features = {RoomFeature::refereeEndsAnyTime};  // then it doesn't know when the match ends
    EXPECT_FALSE(bot->mustAttack());
  }
}

TEST_F(Bot, GrowsStrongerWithItsFans) {
  const struct {
    int fans;
    bool easy;
    int winsInARow;
    float least, most;
  } cases[] = {{0, false, 0, .9f, 1},    {350, false, 0, .316f, .517f}, {700, false, 0, 0, .1f},
               {9000, false, 0, 0, .1f}, {700, true, 0, .5f, .55f},     {0, false, 20, .399f, .5f}};
  delegate()->match.robotMatch = true;
  for (const auto& c : cases) {
    PlayerSkillManager::getInstance()->easyRobot = c.easy;
    Stored<int>("consecutiveRobotWins", 0, Key::Scrambled) = c.winsInARow;
    for (int i = 0; i < 50; ++i) {
      bot->calculateMistakeFrequencyFromFans(c.fans);
      EXPECT_GE(bot->mistake, c.least) << c.fans;
      EXPECT_LE(bot->mistake, c.most) << c.fans;
    }
  }
  Stored<int>("defeatRobotsBeforeOnline", 0, Key::Scrambled) = 2;
  bot->calculateMistakeFrequencyFromFans(9000);
  EXPECT_TRUE(bot->handicap && bot->mistake == 1);
  bot->setMistakeFrequency(-3);
  EXPECT_TRUE(!bot->handicap && bot->mistake == 0);
}

TEST_F(Bot, PlaysItsStockInOrderWhenWeak) {
  enter(1);
  bot->stock = {Clone, Freeze};
  bot->secondsLeft = 10;
  EXPECT_TRUE(powersWithin(2000).empty()) << "another power is in force";
  bot->itemsWindow = true;
  EXPECT_EQ(powersWithin(2000), (Powers{Clone, Freeze}));
}

TEST_F(Bot, AnswersEachPowerOnceWhenStrong) {
  bot->stock = {Clone, Clone, Clone};
  bot->humanItemCount = 3;
  bot->humanX = 0;  // too near for it to dribble
  bot->itemsWindow = true;
  EXPECT_TRUE(powersWithin(2000).empty()) << "it keeps an answer for each of the human's";
  bot->botGoalBig = true;
  bot->features = {RoomFeature::smallGoals};
  EXPECT_TRUE(powersWithin(500).empty()) << "the whistle makes the goals of this room small again";
  bot->features.clear();
  EXPECT_EQ(powersWithin(500), Powers{GoalSmall});
  bot->humanGoalSmall = true;
  bot->step(1);
  bot->reset();
  EXPECT_TRUE(powersWithin(500).empty()) << "a kick-off drops what it was about to use";
  EXPECT_EQ(bot->stock.size(), 2u);
}

TEST_F(Bot, AnswersSomeEmotesAndNoUnknownOnes) {
  std::vector<int> shown;
  bot->onSmiley = [&](int emote, BotSmiley why) { shown.push_back(why == BotSmiley::reply ? emote : -1); };
  for (int i = 0; i < 600; ++i)
    for (int emote : {4, -1, 10}) bot->smileyAnswerToPlayer(emote);
  EXPECT_NEAR(double(shown.size()), 100, 35);
  EXPECT_EQ(std::set(shown.begin(), shown.end()), std::set{5});
}

}  // namespace
