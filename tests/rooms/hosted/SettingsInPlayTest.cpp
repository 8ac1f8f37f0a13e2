// From the editor's rows to the pitch, in a hosted room and in the custom match.
#include "PlayedMatch.h"
#include "game/hud/ScoreBoard.h"
#include "game/items/PowerPick.h"
#include "game/skills/Api.h"
#include "game/start/MatchSettings.h"
#include "rooms/RoomPlay.h"
#include "rooms/hosted/RoomOptions.h"

namespace {

void changeEverySetting(engine::TestApp& t, bool againstBot) {
  const std::array<const char*, 3> choices[] = {
      {"Match", "Game Time", "45 sec"},
      {"Match", "Goals to win", "2"},
      {"Match", "Golden Goal", "On"},
      {"Match", "Stadium", "Large"},
      {"Match", "Goal Size", "%130"},
      {"Ball", "Ball", "5"},
      {"Ball", "Gravity", "%200"},
      {"Ball", "Ball Speed", "%150"},
      {"Ball", "Bounce", "%0"},
      {"Ball", "Ball Size", "%160"},
      {"Rules", "Time Wasting Card", "Off"},
      {"Rules", "Kick Damage", "Off"},
      {"Characters", "Characters", againstBot ? "Custom" : "The room's"},
      {"Characters", "Size", "%120"},
      {"Characters", "Shoot", "%130"},
      {"Characters", "Player", againstBot ? "Bot" : "Opponent"},
      {"Characters", "Run", "%70"},
      {"Characters", "Jump", "%80"},
      {"Powers", "Power Slots", "1"},
      {"Powers", "Power Length", "20 sec"},
      {"Powers", "Bomb at least", "12 sec"},  // raises "at most" as well
  };
  for (const auto& [tab, title, value] : choices) ASSERT_NO_FATAL_FAILURE(chooseSetting(t, tab, title, value));
  t.tap(t.find("freeze"));
}

match::Rules changedRules() {
  constexpr int everyPower = (1 << (match::itemNames.size() + 1)) - 2;
  return {.length = 45,
          .goalArea = 1.3f,
          .goldenGoal = true,
          .bombMin = 12,
          .bombMax = 12,
          .skills = {{.scale = 1.2f, .kick = 1.3f}, {.move = .7f, .jump = .8f}},
          .ballGravity = 2,
          .ballSpeed = 1.5f,
          .ballBounce = 0,
          .ballSize = 1.6f,
          .goalLimit = 2,
          .powers = everyPower & ~(1 << int(match::Item::Freeze)),
          .powerSeconds = 20,
          .timeWasting = false,
          .hits = false};
}

void expectChangedPitch(Match& match) {
  const int mine = match.context.mySide, other = match.context.opponentSide();
  const auto& skills = *PlayerSkillManager::getInstance();
  EXPECT_GT(match.context.stadiumExtraSize.x, 0);
  EXPECT_FLOAT_EQ(match.goals.baseGoalScale(mine), 1.3f);
  EXPECT_FLOAT_EQ(match.stage.ballScale, 1.6f * .8f);
  EXPECT_EQ(ballKindOf(match.context), 5);
  EXPECT_FLOAT_EQ(skills.getScaleFactor(mine), 1.2f);
  EXPECT_FLOAT_EQ(skills.getKickFactor(mine), 1.3f);
  EXPECT_FLOAT_EQ(skills.getMoveFactor(other), .7f);
  EXPECT_LT(skills.getJumpFactor1(other), skills.getJumpFactor1(mine));
  const PowerRules powers = PowerRules::ofComingMatch();
  EXPECT_EQ(powers.slots, 1);
  EXPECT_EQ(powers.barred, std::set<std::string>{"freeze"});
}

// A ball that is let go in the middle of the field, drifting to the right.
struct Drop {
  Vec2 way{};  // in the first quarter of a second
  float rebound = 0;
};
Drop watchDrop(const std::function<Vec2()>& nextPlace) {
  Drop drop;
  const Vec2 start = nextPlace();
  float lowest = start.y;
  for (int frame = 1; frame < 110; ++frame) {
    const Vec2 place = nextPlace();
    if (frame == 15) drop.way = place - start;
    lowest = std::min(lowest, place.y);
    drop.rebound = std::max(drop.rebound, place.y - lowest);
  }
  return drop;
}

void expectChangedFlight(Drop usual, Drop changed) {
  EXPECT_NEAR(changed.way.x / usual.way.x, 1.5, .1);
  EXPECT_NEAR(changed.way.y / usual.way.y, 2 * 1.5 * 1.5, .6) << "gravity, in a flight that is faster as a whole";
  EXPECT_GT(usual.rebound, 30);
  EXPECT_LT(changed.rebound, 3);
}

const struct {
  const char* name;
  std::set<RoomFeature> features;
} gameModes[] = {
    {"Fire Ball", {RoomFeature::fireball}},
    {"Bomb", {RoomFeature::bombBall}},
    {"Random Item", {RoomFeature::randomItem, RoomFeature::noSuperPowers}},
    {"No Powers", {RoomFeature::noSuperPowers}},
};

// ---- Hosted

struct RoomSettingsInPlay : RoomPlay {
  void SetUp() override {
    openEditor();
    ASSERT_TRUE(bob.ask(command::joinRoom, {{"id", createRoom()}}).ok);
    ASSERT_TRUE(sees("bob joined"));
  }
  void playAfter(const Fn& editing) {
    tap("Settings");
    awaitPopup();
    ASSERT_NO_FATAL_FAILURE(editing());
    tap("action");
    ASSERT_TRUE(comes([&] { return !find("action"); }));
    ASSERT_NO_FATAL_FAILURE(startRoomMatch());
    ASSERT_TRUE(comes([&] {
      if (auto* picker = game().stage.popupSelectItems.get(); picker && picker->popup->isOpen()) picker->close();
      return context().matchStarted && hosted().phase == match::Phase::Play;
    }));
  }
  Drop drop() {
    match::State& state = hosted();
    state.ballX = state.ballVy = 0;
    state.ballY = 100;
    state.ballVx = .3;
    return watchDrop([&] {
      comes([frames = 0]() mutable { return frames++ > 0; });
      return Vec2{float(state.ballX), float(state.ballY)};
    });
  }
  void bobGivesUp() {
    bob.ask(command::leaveMatch);
    dismiss("bob got scared of you");
    ASSERT_NO_FATAL_FAILURE(returnToRoom());
  }
};

TEST_F(RoomSettingsInPlay, EverySettingHoldsOnTheServerAndOnTheDevice) {
  ASSERT_NO_FATAL_FAILURE(playAfter([] {}));
  const Drop usual = drop();
  ASSERT_NO_FATAL_FAILURE(bobGivesUp());

  ASSERT_NO_FATAL_FAILURE(playAfter([&] { changeEverySetting(*this, false); }));
  match::Rules expected = changedRules();
  expected.extraWidth = context().stadiumExtraSize.x;
  expected.seed = game().online.matchClient.rules.seed;
  EXPECT_EQ(game().online.matchClient.rules, expected);
  expectChangedPitch(game());
  expectChangedFlight(usual, drop());

  runOutHostedClock();
  pass(3);
  EXPECT_FALSE(context().matchOver) << "a draw waits for the golden goal";
  hosted().ballX = 230 + expected.extraWidth;
  hosted().ballY = -30;
  EXPECT_TRUE(resultComes());
}

TEST_F(RoomSettingsInPlay, EachGameModeIsPlayed) {
  for (const auto& mode : gameModes) {
    SCOPED_TRACE(mode.name);
    ASSERT_NO_FATAL_FAILURE(playAfter([&] {
      chooseSetting(*this, "Match", "Game Mode", mode.name);
      chooseSetting(*this, "Match", "Game Time", "No time limit");
    }));
    const match::Rules& rules = game().online.matchClient.rules;
    EXPECT_EQ(context().setup.roomFeatures, mode.features);
    EXPECT_EQ(rules.continuousPowershot, context().has(RoomFeature::fireball));
    EXPECT_EQ(rules.bomb, context().has(RoomFeature::bombBall));
    pass(2);
    EXPECT_EQ(game().stage.bombSprite->visible(), rules.bomb);
    EXPECT_FALSE(rules.timed || context().matchOver);
    ASSERT_NO_FATAL_FAILURE(bobGivesUp());
  }
}

// ---- Against the computer

struct CustomSettingsInPlay : testing::Test {
  PlayedMatch t;

  void playAfter(const Fn& editing) {
    if (delegate()->pageState == pages::Game) t.open("Modes");
    openRoomSettings(RoomSettingsMode::robotMatch);
    t.awaitPopup();
    ASSERT_NO_FATAL_FAILURE(editing());
    t.tap(t.find("action"));
    ASSERT_NO_FATAL_FAILURE(t.answer("Start"));
    ASSERT_TRUE(t.comes([&] {
      if (auto* picker = t.match().stage.popupSelectItems.get(); picker && picker->popup->isOpen()) picker->close();
      return t.match().context.matchStarted;
    }));
  }
  Drop drop() {
    t.idle(90);
    t.match().ball.launch({.y = 100, .vx = .3f});
    return watchDrop([&] {
      t.idle(1);
      return Vec2{t.match().ball.x, t.match().ball.y};
    });
  }
};

TEST_F(CustomSettingsInPlay, EverySettingHolds) {
  ASSERT_NO_FATAL_FAILURE(playAfter([] {}));
  const Drop usual = drop();

  ASSERT_NO_FATAL_FAILURE(playAfter([&] {
    changeEverySetting(t, true);
    chooseSetting(t, "Bot", "Bot Difficulty", "2");
    chooseSetting(t, "Bot", "Room Rule", "Opponent always starts with the ball.");
    chooseSetting(t, "Bot", "Rule", "Only low kick is allowed.");
    chooseSetting(t, "Bot", "Goal", "Win starting the match 1 GOALS BEHIND.");
  }));
  EXPECT_EQ(t.match().context.localRules, changedRules());
  EXPECT_EQ(ZebCupManager::getInstance()->botDifficulty, 2);
  EXPECT_EQ(t.match().context.setup.roomFeatures, std::set{RoomFeature::opponentStartsWithBall});
  EXPECT_TRUE(t.match().context.objective().onlyLowKick);
  EXPECT_EQ(t.rivalGoals(), 1);
  expectChangedPitch(t.match());
  expectChangedFlight(usual, drop());
  t.concedeGoal();
  EXPECT_TRUE(t.until([&] { return t.match().context.matchOver; })) << "at the second goal";
}

TEST_F(CustomSettingsInPlay, EachGameModeIsPlayedAndTheRestIsRemembered) {
  for (const auto& mode : gameModes) {
    ASSERT_NO_FATAL_FAILURE(playAfter([&] {
      chooseSetting(t, "Match", "Game Mode", mode.name);
      if (&mode == gameModes) chooseSetting(t, "Match", "Game Time", "No time limit");
    }));
    t.idle(120);
    EXPECT_EQ(t.match().context.setup.roomFeatures, mode.features) << mode.name;
    EXPECT_EQ(t.match().stage.bombSprite->visible(), mode.features.contains(RoomFeature::bombBall)) << mode.name;
    EXPECT_FALSE(t.match().context.localRules.timed || t.match().context.matchOver) << mode.name;
  }
}

// The editor passes on only the number of a choice, so the match's own text has to contain the words of the row.
TEST_F(CustomSettingsInPlay, EachRuleAndGoalIsTheOneThatItsRowNames) {
  ZebCupManager& cups = *ZebCupManager::getInstance();
  const RoomOptions options(true);
  auto expectTold = [&](const Option& option, size_t i) {
    cancelLaunch();
    EXPECT_NE(cups.objective.alertText().find(option.choiceLabels[i]), std::string::npos) << cups.objective.alertText();
  };
  for (size_t i = 1; i < options.rule.choiceLabels.size(); ++i) {
    RoomOptions chosen = options;
    chosen.rule.selectedIndex = int(i);
    cups.gotoCustomMatch(1, chosen.roomFeature(), 0, 0, {}, "normal", false, 3, 1, false);
    expectTold(options.rule, i);
  }
  for (size_t i = 1; i < options.behaviour.choiceLabels.size(); ++i) {
    cups.gotoCustomMatch(1, -1, int(i), 0, {}, "normal", false, 3, 1, false);
    expectTold(options.behaviour, i);
  }
  for (size_t i = 1; i < options.goal.choiceLabels.size(); ++i) {
    cups.gotoCustomMatch(1, -1, 0, int(i), {}, "normal", false, 3, 1, false);
    expectTold(options.goal, i);
  }
}

}  // namespace
