#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "rooms/cups/CupJudge.h"
#include "rooms/cups/CupTable.h"
#include "store/campaigns/Api.h"
#include "store/catalogue/Api.h"

namespace {

using enum RoomFeature;

struct CupRules : testing::Test {
  Play t{nullptr, {.pictures = false}};
  ZebCupManager& cups = *ZebCupManager::getInstance();
  const MatchSetup& launched() {
    EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Game; }));
    return delegate()->match;
  }
};

TEST(CupTable, ChangesPricesAndLengthsAtTheRightLevels) {
  for (auto [level, price] : {std::pair{-1, 250}, {7, 250}, {8, 300}, {15, 300}, {16, 400}, {23, 400}, {24, 500}, {31, 500}})
    EXPECT_EQ(cupSkipPrice(1, level), price) << level;
  const int firstLongMatch[] = {13, 26, 39, 52, 77, 103, 205, 410};
  for (int cup = 0; cup < cupCount; ++cup) {
    EXPECT_EQ(cupMatchSeconds(cup, firstLongMatch[cup] - 1), 90);
    EXPECT_EQ(cupMatchSeconds(cup, firstLongMatch[cup]), 120);
  }
  EXPECT_EQ(cupEntry(-1).levels, 512);
}

TEST_F(CupRules, DrawsWhatFitsEachLevelAndNothingUnfair) {
  std::set<int> featuresSeen;
  for (int round = 0; round < 10; ++round)
    for (int cup = 0; cup < cupCount; ++cup)
      for (int level = 0; level < cupEntry(cup).levels; ++level) {
        const ZebCupObjective o = drawObjective(cup, level);
        const bool plain = level == 0 || isLastCupLevel(cup, level), odd = level % 2;
        SCOPED_TRACE(sformat("cup %i, level %i: %s", cup, level, o.description));
        ASSERT_EQ(o.available, !plain && (odd || cup > 2));
        ASSERT_EQ(o.feature >= 0, !plain && (cup > 0 || !odd));
        ASSERT_FALSE(o.feature == int(fireball) && (o.onlyLowKick || o.onlyHighKick) && !o.constantKick);
        ASSERT_FALSE(o.exactScorePlayer > 0 && (o.feature == int(chaos) || o.feature == int(refereeEndsAnyTime)));
        ASSERT_FALSE(o.exactScorePlayer > 0 && o.exactScorePlayer <= o.exactScoreOpponent);
        ASSERT_FALSE(o.constantJump && o.startScoreOpponent > 0);
        ASSERT_FALSE(cup < 3 && o.dontLeaveYourSide);
        ASSERT_FALSE(cup < 2 && o.description.find('\n') != std::string::npos);
        ASSERT_FALSE(cup == 0 && level < 10 && (o.giveNoGoals || o.exactScorePlayer > 0 || o.scoreDifference > 2 || o.scoreAtLeast > 3));
        featuresSeen.insert(o.feature);
      }
  EXPECT_EQ(featuresSeen, (std::set{-1, 0, 1, 2, 3, 4, 7, 8, 9}));
}

TEST_F(CupRules, JudgesTheFinalScoreAtItsEdges) {
  const struct {
    int goal, own, others;
    bool fails;
  } cases[] = {{0, 1, 0, false},  {2, 3, 1, false}, {2, 3, 2, true},   {4, 4, 0, false}, {4, 4, 1, true},
               {8, 3, 2, false},  {8, 2, 0, true},  {12, 2, 1, false}, {12, 2, 0, true}, {12, 3, 1, true},
               {10, 1, 0, false}, {7, 4, 3, false}, {1, 1, 0, false},  {1, 2, 1, true}};
  for (const auto& c : cases) {
    cups.objective = customObjective(0, c.goal);
    cups.checkIfObjectiveFailedAtEnd(c.own, c.others);
    EXPECT_EQ(cups.objective.failed, c.fails) << cups.objective.description << " " << c.own << "-" << c.others;
  }
}

TEST_F(CupRules, TheNextTryMeetsTheSameObjective) {
  for (int level = 1; level < 30; ++level) {
    cups.setObjectiveForCupLevel(5, level);
    const ZebCupObjective first = cups.objective;
    cups.objective.failed = true;
    cups.setObjectiveForCupLevel(5, level);
    EXPECT_EQ(cups.objective.composedText, first.composedText);
    EXPECT_EQ(cups.objective.exactScorePlayer, first.exactScorePlayer);
    EXPECT_EQ(cups.objective.onlyLowKick, first.onlyLowKick);
    EXPECT_FALSE(cups.objective.failed);
  }
}

TEST_F(CupRules, AFinalSharesNoRulesWithAnotherCupsLevelOfItsNumber) {
  cups.setObjectiveForCupLevel(1, 15);
  const std::string rules = cups.objective.composedText;
  cups.setObjectiveForCupLevel(0, 15);
  EXPECT_EQ(cups.objective.composedText, "You cannot use any super powers.");
  cups.setObjectiveForCupLevel(1, 15);
  EXPECT_EQ(cups.objective.composedText, rules);
}

TEST_F(CupRules, NoLevelsRecordTouchesAnothers) {
  auto eachLevel = [&](auto visit) {
    for (cups.selectedCup = 0; cups.selectedCup < cupCount; ++cups.selectedCup)
      for (int level = 0; level < cupEntry(cups.selectedCup).levels; ++level) visit(level, cups.selectedCup * 1000 + level);
  };
  {
    StoreTogether once;
    eachLevel([&](int level, int mark) {
      cups.setMatchResult(level, mark, -mark);
      cups.setObjectiveStringForLevel(level, to_string(mark));
    });
  }
  eachLevel([&](int level, int mark) {
    ASSERT_EQ(cups.getMatchResult(level), std::pair(mark, -mark));
    ASSERT_EQ(cups.getObjectiveStringForLevel(level), to_string(mark));
  });
}

TEST_F(CupRules, HandsTheFinalToTheMatch) {
  cups.selectedCup = 0;
  cups.setCupLevel(15);
  cups.gotoMatch();
  const MatchSetup& match = launched();
  EXPECT_TRUE(match.cupMatch);
  EXPECT_EQ(match.matchTime, 120);
  EXPECT_EQ(match.roomFeatures, std::set{cannotUsePowers});
  EXPECT_EQ(match.params.at("opponentFans"), "200");
  EXPECT_EQ(cups.getCurrentCupLevel(), 15);
  EXPECT_FALSE(cups.replaying);
}

TEST_F(CupRules, HandsACustomMatchOverAsItWasSet) {
  cups.gotoCustomMatch(99, int(opponentBig), 2, 12, {.skills = {}, .goalLimit = 5, .timed = false}, "randomPower", true, 2, 4, false);
  const MatchSetup& match = launched();
  EXPECT_EQ(match.roomFeatures, (std::set{noSuperPowers, randomItem, opponentBig}));
  EXPECT_EQ(match.matchTime, 0);
  EXPECT_TRUE(match.largeStadium);
  EXPECT_EQ(match.params.at("opponentFans"), "700");
  EXPECT_EQ(cups.objective.composedText,
            "A new random item at every whistle.\nYou cannot leave your side of the field.\nWin with EXACT SCORE: 2 - 1.");
  EXPECT_EQ(cups.customMatchText(), "Bot Difficulty: 10\nGame Time: No time limit\nGoals to win: 5");
}

TEST_F(CupRules, EveryThirdRivalWearsAMask) {
  auto& lists = QXAssetManager::getInstance()->storeItems;
  lists = {{"head", {7, 8, 9}}, {"gozluk", {1, 2, 3, 4}}, {"mask", {0, 1, 2}}};
  EXPECT_EQ(cups.getRivalStyleForCupLevel(1, 5), (FPlayerStyle{.head = 8, .gozluk = 2, .kombin = 0}));
  EXPECT_EQ(cups.getRivalStyleForCupLevel(2, 6).gozluk, 102);
  lists.clear();
  EXPECT_EQ(cups.getRivalStyleForCupLevel(2, 6), (FPlayerStyle{.kombin = 0}));
}

}  // namespace
