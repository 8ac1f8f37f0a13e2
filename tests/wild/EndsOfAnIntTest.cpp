// The largest and the smallest int from a server neither overflow nor become a wait that is too long for an int.
#include <gtest/gtest.h>

#include <climits>

#include "PlayedMatch.h"
#include "core/UserSettings.h"
#include "game/skills/SkillTables.h"
#include "progress/bags/BagClock.h"
#include "scenes/home/Commands.h"
#include "store/ads/Commands.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/money/Commands.h"
#include "teams/service/Commands.h"
#include "teams/service/TeamManager.h"
#include "tour/route/Tourist.h"
#include "ui/popups/Dialogs.h"

namespace {

using tour::Tourist;

void answerWith(Tourist& t, int command, const Body& result) {
  t.server.answer(command, [result](const Json&) { return standin::ok(result).payload; });
}

void configure(Tourist& t, const Body& configuration) {
  answerWith(t, command::configuration, configuration);
  delegate()->configReceived = false;
  delegate()->fetchConfigFromServer();
  t.waitUntil([] { return delegate()->configReceived; }, "the configuration");
}

double skillsWait(Tourist&) {
  return readSkillRecord(Json::parse(R"({"userCharData":{"kick":{"remainingTime":2147483647}}})"), SkillType::kick).endTime.left();
}

double bagsWait(Tourist&) {
  BagClock clock;
  clock.take(Json::parse(R"({"bagOpenTime":2147483647})"));
  return clock.readyAt.left();
}

double pausesWait(Tourist& t) {
  configure(t, {{"pauseWaitTime", INT_MAX}});
  return delegate()->number("pauseWaitTime");
}

double membersAfterOneMore(Tourist& t) {
  auto& teams = *TeamManager::getInstance();
  const_cast<Team&>(teams.getTeamData()).memberApproved = INT_MAX;
  teams.approveJoinRequest(to_string(t.server.player("bob").id));
  return teams.getTeamData().memberApproved;
}

double strongestBotsFans(Tourist& t) {
  configure(t, {{"mistakeFrequencyMaxFans", INT_MAX}});
  PlayedMatch::launch({.difficulty = 10});
  t.await("Start");
  return std::stod(Game::current()->match().context.param("opponentFans"));
}

double bombsFuse(Tourist& t) {
  configure(t, {{"bombMinTime", INT_MAX}, {"bombMaxTime", INT_MAX}});
  PlayedMatch::launch({});
  t.await("Start");
  ZebCupManager::getInstance()->customMatch = false;  // which has a fuse of its own
  MatchPowers& powers = Game::current()->match().powers;
  powers.enableBomb();
  return powers.bombFuse;
}

double goldAfterTheBall(Tourist& t) {
  answerWith(t, command::ballGold, {{"given", 10}});
  for (int i = 0; i < 12; ++i) {
    t.tilt(0, i % 2 ? 4 : -4, 0);
    t.step();
  }
  t.step(400);
  t.await("ball");
  UserSettings::getInstance()->setGold(INT_MAX - 1);
  for (int kick = 0; kick < 2; ++kick) {
    t.tap(t.find("ball")->toScreen({}) - Vec2{0, .05_h});
    t.step(8);
  }
  t.rest(3);
  return UserSettings::getInstance()->getGold();
}

// While coins fly, a counter lags behind the balance. Only the sanitizer sees their difference overflow.
double goldAfterAPlunge(Tourist& t) {
  UserSettings& user = *UserSettings::getInstance();
  t.waitUntil([&] { return user.getGold() == INT_MAX; }, "the new balance");
  user.setGold(INT_MIN);
  user.setDiamond(INT_MIN);
  t.rest(4);
  return user.getGold();
}

double goldAfterTheMarket(Tourist& t) {
  answerWith(t, command::buyGold, {{"gold", INT_MAX}});
  for (const char* button : {"gold", "packet1", "55"}) t.touch(button);  // the button with the price buys without a question
  return goldAfterAPlunge(t);
}

double goldAfterTheVideo(Tourist& t) {
  answerWith(t, command::claimVideoForGold, {{"gold", INT_MAX}});
  openPopup<PopupVideoForGold>();
  t.touch("video");
  return goldAfterAPlunge(t);
}

struct IntEdge {
  const char* name;
  double (*outcome)(Tourist&);
  double expected;

  friend void PrintTo(const IntEdge& edge, std::ostream* out) { *out << edge.name; }
};

const IntEdge intEdges[] = {{"SkillWait", skillsWait, 1e9},       {"BagWait", bagsWait, 1e9},
                            {"PauseWait", pausesWait, 3600},      {"Members", membersAfterOneMore, INT_MAX},
                            {"Bot", strongestBotsFans, INT_MAX},  {"Fuse", bombsFuse, float(INT_MAX)},
                            {"Ball", goldAfterTheBall, INT_MAX},  {"Market", goldAfterTheMarket, INT_MIN},
                            {"Video", goldAfterTheVideo, INT_MIN}};

using EndsOfAnInt = testing::TestWithParam<IntEdge>;

TEST_P(EndsOfAnInt, AreNotPassed) {
  Tourist t({"Ends", {}}, {.size = {640, 360}, .pictures = false});
  t.goHome();
  EXPECT_NEAR(GetParam().outcome(t), GetParam().expected, .5);
}

INSTANTIATE_TEST_SUITE_P(, EndsOfAnInt, testing::ValuesIn(intEdges), testing::PrintToStringParamName());

}  // namespace
