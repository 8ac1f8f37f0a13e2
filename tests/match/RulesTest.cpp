#include "match/Rules.h"

#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

#include "match/State.h"

namespace match {

constexpr Item unknown{itemNames.size() + 1};

TEST(MatchRules, ItemNames) {
  EXPECT_EQ(itemFromName("explodeBall"), Item::ExplodeBall);
  EXPECT_EQ(itemFromName("ExplodeBall"), Item::None);
  EXPECT_EQ(itemFromName(""), Item::None);
  EXPECT_STREQ(itemName(Item::None), "");
  EXPECT_STREQ(itemName(unknown), "");
  for (const char* name : itemNames) EXPECT_STREQ(itemName(itemFromName(name)), name);
}

TEST(MatchRules, AllowedPowers) {
  Rules rules;
  EXPECT_TRUE(powerAllowed(rules, Item::PlusTime));
  rules.timed = false;
  EXPECT_FALSE(powerAllowed(rules, Item::PlusTime));
  EXPECT_FALSE(powerAllowed(rules, Item::None));
  EXPECT_FALSE(powerAllowed(rules, unknown));
  rules.powers = 1 << 3;
  EXPECT_TRUE(powerAllowed(rules, Item::GoalSmall));
  EXPECT_FALSE(powerAllowed(rules, Item::Freeze));
}

TEST(MatchRules, BallSizes) {
  Rules rules;
  EXPECT_EQ(grownReach(rules, 900), 900);
  rules.ballSize = 1.5;
  EXPECT_EQ(ballGrowth(rules), 5);
  EXPECT_EQ(grownReach(rules, 900), 35 * 35);
  rules.ballSize = 0.5;
  EXPECT_EQ(ballGrowth(rules), -5);
  EXPECT_EQ(grownReach(rules, 16), 0) << "nothing is left of the radius";
}

TEST(MatchRules, Clocks) {
  Rules rules;
  State state = initialState(rules);
  for (auto [left, shown] : {std::pair{59.01, 60}, {59.0, 59}, {-0.5, 0}, {1e300, 1'000'000'000}}) {
    state.clock = left;
    EXPECT_EQ(clockSeconds(state), shown);
  }
  state.golden = true;
  EXPECT_EQ(clockSeconds(state), 255);

  EXPECT_EQ(countdownDigit(rules, state), 3);
  state.phase = Phase::Countdown;
  for (auto [left, digit] : {std::pair{3.5, 3}, {2.5, 2}, {1.5, 1}, {0.5, 0}}) {
    state.phaseTime = left;
    EXPECT_EQ(countdownDigit(rules, state), digit);
  }
  state.phase = Phase::Play;
  EXPECT_EQ(countdownDigit(rules, state), 0);
}

TEST(MatchRules, LastGoal) {
  Rules rules;
  State state;
  state.players[0].score = 3;
  EXPECT_FALSE(lastGoal(rules, state));
  rules.goalLimit = 3;
  EXPECT_TRUE(lastGoal(rules, state));
  rules.goalLimit = 0;
  state.golden = true;
  EXPECT_TRUE(lastGoal(rules, state));
}

// As much of a JSON reader as the rules ask for.
struct Document {
  std::map<std::string, double> numbers;
  std::map<std::string, bool> flags;
  std::vector<Document> list;
  std::map<std::string, std::string> texts{};
  std::string text(const char* key) const { return texts.count(key) ? texts.at(key) : ""; }
  double real(const char* key, double other) const { return numbers.count(key) ? numbers.at(key) : other; }
  bool flag(const char* key, bool other) const { return flags.count(key) ? flags.at(key) : other; }
  std::vector<Document> array(const char*) const { return list; }
};

TEST(MatchRules, FromTheServer) {
  EXPECT_EQ(rulesFromJson(Document{}), Rules{});
  const Document kick{{{"kick", 1.5}}, {}, {}};
  const Rules rules = rulesFromJson(Document{{{"length", 60.9}, {"seed", -1}, {"bombMax", 1e30}, {"ballSize", 1.25}, {"powers", 6}},
                                             {{"precise", true}, {"hits", false}},
                                             {{}, kick, kick}});
  Rules expected;
  expected.length = 60;
  expected.seed = 0xFFFFFFFF;
  expected.bombMax = INT32_MAX;
  expected.ballSize = 1.25;
  expected.powers = 6;
  expected.precise = true;
  expected.hits = false;
  expected.skills[1].kick = 1.5;
  EXPECT_EQ(rules, expected);
  EXPECT_EQ(rulesFromJson(Document{{{"length", 60}}, {}, {}, {{"length", "60"}}}), Rules{}) << "a text is no number to the host";
}

}  // namespace match
