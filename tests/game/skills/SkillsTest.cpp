#include <gtest/gtest.h>

#include <algorithm>

#include "Monkey.h"
#include "PlayedMatch.h"
#include "Sounds.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/UserSettings.h"
#include "game/skills/Commands.h"
#include "game/skills/PopupPlayerSkills.h"
#include "game/skills/RobotLadder.h"
#include "game/skills/SkillTables.h"
#include "net/SocketTCP.h"
#include "ui/popups/PopupManager.h"

namespace {

PlayerSkillManager& skills() { return *PlayerSkillManager::getInstance(); }

struct Skills : testing::Test {
  void begin(std::map<std::string, int> levels = {{"move", 2}, {"jump", 1}, {"kick", 1}, {"scale", 1}}) {
    server.player().skills = std::move(levels);
    t.emplace(&server);
  }
  void openPage() {
    skills().openSkillPage();
    ASSERT_TRUE(see("Player Power"));
    t->step(10);
  }
  void fetch() {
    bool done = false;
    skills().fetchData([&] { done = true; });
    ASSERT_TRUE(t->comes([&] { return done; }));
  }
  bool see(const std::string& text, float seconds = 20) {
    return t->comes([&] { return t->findText(text); }, seconds);
  }
  void tap(Node* node) {
    ASSERT_TRUE(node);
    t->step(10);
    t->tap(node);
    t->step(10);
  }
  void tap(const std::string& text) {
    ASSERT_TRUE(see(text)) << text;
    tap(t->findText(text));
  }
  // Speed alone costs 500.
  void startSpeed() {
    tap("500");
    ASSERT_TRUE(see("Speed power to level 3?"));
    tap("500");
  }
  size_t popups() const { return PopupManager::getInstance()->openStack().size(); }

  FakeServer server;
  std::optional<Play> t;
};

TEST_F(Skills, KeepsThemBalancedAndCountsWhatIsDue) {
  begin({{"move", 6}, {"jump", 3}, {"kick", 4}, {"scale", 5}});
  EXPECT_FALSE(skills().isAllowedToUpgrade(SkillType::move));
  EXPECT_TRUE(skills().isAllowedToUpgrade(SkillType::scale));
  for (auto [gold, count] : {std::pair{9000, 3}, {1001, 2}, {1000, 1}, {0, 0}}) {
    UserSettings::getInstance()->setGold(gold);
    EXPECT_EQ(skills().getNotificationCount(), count) << gold;
  }
  openPage();
  tap("1.500");
  EXPECT_TRUE(see("at least level 4."));
  tap("Okay");
  tap("750");
  EXPECT_TRUE(see("Not Enough Gold"));
  EXPECT_EQ(server.times(command::startSkillUpgrade), 0);

  server.player().skills = {{"move", 10}, {"jump", 10}, {"kick", 10}, {"scale", 9}};
  fetch();
  UserSettings::getInstance()->setGold(1'000'000);
  EXPECT_EQ(skills().getNotificationCount(), 1) << "the others are at their top";
}

TEST_F(Skills, TakesOnlySoundDataOfThisAccount) {
  begin();
  server.refuse(command::skills);
  fetch();
  EXPECT_EQ(skills().getSkillLevel(SkillType::move), 2);

  server.answer(command::skills, [](const Json&) {
    return R"({"status":"ok","result":{"userCharData":{"move":{"level":4},"kick":{"level":99,"maxLevel":99},"jump":[]},
               "config":{"kick":{"9":{"price":77}}}}})";
  });
  fetch();
  EXPECT_EQ(skills().getSkillMaxLevel(SkillType::move), 4);
  EXPECT_EQ(skills().getSkillUpgradeCostGold(SkillType::kick), 77);
  skills().setSkillLevels(2, skills().getSkillLevels());
  EXPECT_FLOAT_EQ(skills().getKickFactor(2), 1.3f);
  EXPECT_FLOAT_EQ(skills().getMoveFactor(2), 1.05f);
  EXPECT_FLOAT_EQ(skills().getJumpFactor2(2), 1);
  EXPECT_FLOAT_EQ(skills().getKickFactor(1), 1);

  skills().fetchData([] { FAIL() << "it was for the account before"; });
  putAccountAside();
  t->step(30);
  EXPECT_EQ(skills().getSkillLevel(SkillType::move), 0);
}

TEST_F(Skills, SwitchedOffEverybodyHasTheConfiguredLevels) {
  begin();
  delegate()->features["skills"] = false;
  delegate()->robotSkillLevels = {2, 3, 4, 5};
  EXPECT_EQ(skills().createNewRobotSkillConfig(7), (SkillLevels{.scale = 5, .jump = 3, .kick = 4, .move = 2}));
  skills().openSkillPage();
  EXPECT_FALSE(PopupPlayerSkills::getActivePopup());

  delegate()->features["skills"] = true;
  const SkillLevels robot = skills().createNewRobotSkillConfig(8);
  ASSERT_TRUE(t->comes([&] { return server.times(command::robotSkills) == 1; }));
  EXPECT_EQ(server.latest(command::robotSkills).number("botid"), 8);
  EXPECT_EQ(server.latest(command::robotSkills).number("scale"), robot.scale);
}

TEST_F(Skills, AnUpgradeIsPaidWaitedForAndCollectedOnce) {
  begin();
  openPage();
  startSpeed();
  ASSERT_TRUE(see("Ready In"));
  EXPECT_EQ(UserSettings::getInstance()->getGold(), 4500);
  UserSettings::getInstance()->setDiamond(0);
  tap(t->find("skillAction"));
  EXPECT_TRUE(see("Not Enough Diamond"));
  EXPECT_EQ(server.times(command::skipSkillLevel), 0);
  t->back();
  server.world.shift(100);
  t->sleep(100);
  ASSERT_TRUE(t->comes([&] { return t->findText("Ready!") && !t->findText("Ready In"); }));
  EXPECT_EQ(skills().getNotificationCount(), 1);

  server.delay(command::upgradeSkill, 1);
  tap("Ready!");
  tap("Ready!");
  ASSERT_TRUE(see("750"));
  EXPECT_EQ(server.times(command::upgradeSkill), 1);
  EXPECT_EQ(skills().getSkillLevel(SkillType::move), 3);
  EXPECT_EQ(RobotLadder().mode(), RobotLadder::Mode::Easy);

  t->step(60);
  tap("250");
  EXPECT_TRUE(see("to level 2?")) << "the other rows take part again";
}

TEST_F(Skills, AnAnswerWithoutLevelsBreaksNoCelebration) {
  begin();
  openPage();
  startSpeed();
  ASSERT_TRUE(see("Ready In"));
  tap(t->find("skillAction"));
  ASSERT_TRUE(t->comes([&] { return timesPlayed(*t, "bonusRise1.wav"); }));
  server.answer(command::skills, [](const Json&) { return R"({"status":"ok","result":{}})"; });
  t->tap(t->find("levelDown"));
  EXPECT_TRUE(t->comes([&] { return timesPlayed(*t, "chime.wav"); }));
}

TEST_F(Skills, RefusalAndSilenceEndWithoutCelebrationAndTheNextTryWorks) {
  begin();
  openPage();
  server.refuse(command::startSkillUpgrade);
  startSpeed();
  ASSERT_TRUE(see("Cannot Be Upgraded"));
  tap("Okay");
  EXPECT_EQ(timesPlayed(*t, "purchase.wav"), 0);
  server.answer(command::startSkillUpgrade, {});
  startSpeed();
  ASSERT_TRUE(see("Ready In"));

  server.mute(command::skipSkillLevel);
  server.mute(command::profile);
  tap(t->find("skillAction"));
  ASSERT_TRUE(see("Cannot Be Upgraded", 40));
  tap("Okay");
  EXPECT_EQ(timesPlayed(*t, "chime.wav"), 0);
  EXPECT_EQ(popups(), 1);

  server.mute(command::skipSkillLevel, false);
  tap("Upgrade Now");
  tap(t->find("skillAction"));
  EXPECT_TRUE(see("750", 40));
  EXPECT_GT(timesPlayed(*t, "chime.wav"), 0);
  EXPECT_LT(server.player().money().diamonds, 200);
}

TEST_F(Skills, ASkipThatOutlastsThePageIsStillBooked) {
  begin();
  openPage();
  startSpeed();
  ASSERT_TRUE(see("Ready In"));
  server.delay(command::skipSkillLevel, 1);
  tap(t->find("skillAction"));
  PopupPlayerSkills::closeActivePopup();
  EXPECT_FALSE(skills().showSkillExclamation());
  ASSERT_TRUE(t->comes([] { return UserSettings::getInstance()->getDiamond() < 200; }));
  t->step(240);
  EXPECT_EQ(skills().getSkillLevel(SkillType::move), 3);
  EXPECT_EQ(timesPlayed(*t, "chime.wav"), 0);
}

TEST_F(Skills, TheLevelInPlayGoesDownAndUpOneRequestAtATime) {
  begin({{"move", 3}, {"jump", 1}, {"kick", 1}, {"scale", 1}});
  openPage();
  EXPECT_FALSE(t->find("levelUp"));
  server.delay(command::setSkillLevel, 1);
  tap(t->find("levelDown"));
  tap(t->find("levelDown"));
  ASSERT_TRUE(t->comes([&] { return t->find("levelUp"); }));
  EXPECT_EQ(server.player().skills["move"], 2);
  tap(t->find("levelUp"));
  EXPECT_TRUE(t->comes([&] { return !t->find("levelUp"); }));
  EXPECT_EQ(server.times(command::setSkillLevel), 2);
}

TEST_F(Skills, TheNextOnlineMatchFeelsTheLevelInPlay) {
  begin({{"move", 1}, {"jump", 1}, {"kick", 1}, {"scale", 3}});
  openPage();
  tap(t->find("levelDown"));
  ASSERT_TRUE(t->comes([&] { return t->find("levelUp"); }));
  ASSERT_TRUE(t->comes([] { return delegate()->mainSocket->hasLatencyData(); }));
  delegate()->forceFakePlayer = true;
  launchMatch({});
  ASSERT_TRUE(t->comes([] { return Game::current() && Game::current()->match().context.allPlayersFetched; }));
  EXPECT_FLOAT_EQ(Game::current()->match().stage.myPlayer()->playerScale(), 1.06f);
}

TEST_F(Skills, TheNextOfflineMatchFeelsTheLevelInPlay) {
  t.emplace();
  openPage();
  const SkillLevels before = skills().getSkillLevels();
  tap(t->find("levelDown"));
  ASSERT_TRUE(t->comes([&] { return skills().getSkillLevels() != before; }));
  PlayedMatch::launch({});
  ASSERT_TRUE(t->comes([] { return Game::current() && !delegate()->pageSwitching; }));
  const int side = Game::current()->match().context.mySide;
  const match::Skills full = factorsOfLevels(before);
  const match::Skills lowered = factorsOfLevels(skills().getSkillLevels());
  EXPECT_EQ(skills().getScaleFactor(side), lowered.scale);
  EXPECT_EQ(skills().getMoveFactor(side), lowered.move);
  EXPECT_EQ(skills().getKickFactor(side), lowered.kick);
  EXPECT_NE(lowered.scale * lowered.move * lowered.kick, full.scale * full.move * full.kick);
}

TEST_F(Skills, OfflineAVideoForASkillStillEnds) {
  t.emplace();
  bool done = false;
  skills().watchedVideoForSkill(SkillType::kick, [&] { done = true; });
  EXPECT_TRUE(t->until([&] { return done; }, 30));
}

TEST_F(Skills, TheAdviceLeadsHomeWithTheWishToUpgrade) {
  begin();
  openWeakCharPopup();
  openWeakCharPopup();
  EXPECT_EQ(popups(), 1);
  tap("Upgrade Now");
  EXPECT_EQ(delegate()->pageParams["openUpgradePopup"], "OK");
}

TEST_F(Skills, SurviveAMonkey) {
  begin();
  letMonkeyLoose(*t, {.server = &server, .open = [] { skills().openSkillPage(); }});
}

}  // namespace
