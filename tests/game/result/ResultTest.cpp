#include <gtest/gtest.h>

#include <algorithm>
#include <climits>

#include "Monkey.h"
#include "Play.h"
#include "Sounds.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "game/result/Commands.h"
#include "game/result/EndView.h"
#include "game/result/PopupGameEnd.h"
#include "platform/Activity.h"
#include "teams/service/Api.h"
#include "teams/service/Commands.h"
#include "ui/popups/PopupManager.h"

namespace {

using Outcome = GameEndOutcome;

TEST(EndRecord, EveryCountEndsOnItsSum) {
  for (int delta : {0, 1, -1, 9, -19, 20, 51, 1234, -99'999, INT_MAX, INT_MIN + 1}) {
    for (CountPlan plan : {CountPlan::inTenths(delta), CountPlan::oneByOne(delta)}) {
      int counted = 0;
      for (int i = 0; i < plan.ticks; ++i) counted = plan.next(counted);
      EXPECT_EQ(counted, delta);
      EXPECT_LE(plan.ticks, 50) << delta;
    }
  }
}

TEST(EndRecord, ThePotIsHalvedOnlyWhereTheBoosterHadDoubledIt) {
  const EndRecord lostWithBooster{.outcome = Outcome::Lost, .doubleGoldOn = true};
  const struct {
    EndRecord record;
    MatchSetup match;
    int amount, step;
  } cases[] = {
      {lostWithBooster, {.prize = 3001}, 1500, 150},
      {lostWithBooster, {.prizeInDiamonds = true, .prize = 30}, 30, 3},
      {lostWithBooster, {.multiplayerMatch = true, .prize = 3000}, 3000, 300},
      {{}, {.prize = 49'999}, 49'999, 4999},
      {{}, {.prize = 50'000}, 50'000, 2500},
      {{}, {.prize = 100'000}, 100'000, 4000},
      {{}, {.prize = 7}, 7, 1},
      {{}, {.prize = -5}, 0, 1},
  };
  for (const auto& c : cases) {
    const Pot pot = Pot::of(c.record, c.match);
    EXPECT_EQ(std::pair(pot.amount, pot.step), std::pair(c.amount, c.step)) << c.match.prize;
  }
}

const EndRecord wonThreeToOne{.outcome = Outcome::Won,
                              .ownResult = {.userId = "11", .username = "ada", .rank = 1234, .goals = 3},
                              .opponentResult = {.userId = "22", .username = "bob", .goals = 1},
                              .goldStat = {.base = 8000, .delta = 1005},
                              .fansStat = {.base = 700, .delta = 27},
                              .pointsStat = {.base = 40, .delta = 3},
                              .rematchVisible = true,
                              .nextMatchVisible = true};

// The picture's distance from the middle: negative on the left, which is the user's side; 0 if it isn't shown.
float sideOf(const char* picture, const Node* in) {
  if (!in->visible()) return 0;
  const auto* sprite = dynamic_cast<const Sprite*>(in);
  if (sprite && sprite->picture() == engine::texture(picture)) return in->toScreen({}).x - .5_w;
  for (const Node* child : in->children())
    if (const float at = sideOf(picture, child); at != 0) return at;
  return 0;
}

struct Result : testing::Test {
  void tap(const std::string& name) {
    t.step(10);
    ASSERT_TRUE(t.find(name)) << name;
    t.tap(t.find(name));
  }

  FakeServer server;
  Play t{&server};
  MatchSetup& match = delegate()->match;
  EndRecord record = wonThreeToOne;
  PopupGameEnd* end = (new PopupGameEnd)->setUp();
};

TEST_F(Result, EachBoostersSignStandsInItsOwnRow) {
  match = {};
  for (auto booster : {&EndRecord::doubleGoldOn, &EndRecord::doubleFansOn, &EndRecord::doublePointsOn}) {
    record = wonThreeToOne;
    record.*booster = true;
    auto* view = Page::current()->content()->add<EndView>(record, match);
    auto aside = [&](const EndView::Row& row) { return std::abs(row.value->pos().y - t.find("doubled")->pos().y); };
    EXPECT_EQ(aside(view->gold) < 10_u, record.doubleGoldOn);
    EXPECT_EQ(aside(view->fans) < 10_u, record.doubleFansOn);
    EXPECT_EQ(aside(view->points) < 10_u, record.doublePointsOn);
    view->remove();
  }
}

TEST_F(Result, ThePotGoesToTheWinnerAndTheLoserStandsBeforeRed) {
  match = {.multiplayerMatch = true, .stakeMatch = true, .prize = 400};
  const auto at = [this](const char* picture) { return sideOf(picture, end->popup->content); };
  for (bool won : {true, false}) {
    SCOPED_TRACE(won ? "won" : "lost");
    if (!won) {
      record.lost();
      std::swap(record.ownResult.goals, record.opponentResult.goals);
    }
    end->open(record);
    float coinEnds = 0;
    for (int i = 0; i < 60; ++i) {
      t.step();
      if (const float now = at("page/purchase/goldParticle.png"); now != 0) coinEnds = now;
    }
    EXPECT_EQ(coinEnds < 0, won);
    EXPECT_EQ(at("popup/gameend/pbg-red.png") > 0, won);
    ASSERT_TRUE(t.until([&] { return at("popup/gameend/green.png") + at("popup/gameend/red.png") != 0; }, 10));
    EXPECT_EQ(at("popup/gameend/green.png") < 0, won);
    EXPECT_EQ(at("popup/gameend/red.png") > 0, !won);
    end->close();
  }
}

TEST_F(Result, PoursAndCountsAlikeAtAnyFrameRateAndAtEveryOpening) {
  match = {.stakeMatch = true, .prize = 1005};
  record.extraGold = 20;
  for (int rate : {30, 60, 144}) {
    const int coinsBefore = timesPlayed(t, "gather.wav");
    end->open(record);
    int frames = 0;
    for (; !t.find("home") && frames < 10 * rate; ++frames) t.step(1, 1.f / float(rate));
    EXPECT_NEAR(double(frames) / rate, 4.02, .06) << rate;
    EXPECT_EQ(timesPlayed(t, "gather.wav") - coinsBefore, 11);
    EXPECT_TRUE(t.findText("8.000"));
    t.step(7 * rate, 1.f / float(rate));
    for (const char* text : {"You Won", "9.025", "727", "43", "+20", "1.025"}) EXPECT_TRUE(t.findText(text)) << text << " at " << rate;
    end->close();
  }
  EXPECT_EQ(timesPlayed(t, "forGoldWin.wav"), 3);
}

TEST_F(Result, ALossLeavesTheRoomsPrizeAsItIs) {
  match = {.stakeMatch = true, .prize = 3000};
  record.lost();
  record.doubleGoldOn = true;
  record.goldStat.delta = -750;
  record.extraGold = -20;
  end->open(record);
  ASSERT_TRUE(t.until([&] { return t.findText("7.230"); }, 15));
  for (const char* text : {"You Lost", "1.500", "770"}) EXPECT_TRUE(t.findText(text)) << text;
  EXPECT_EQ(timesPlayed(t, "forGoldLose.wav"), 1);
  EXPECT_EQ(match.prize, 3000);
}

TEST_F(Result, GoldForGoalsTurnsTheSignOfALoss) {
  match = {};
  record.lost();
  record.goldStat = {.base = 8000};
  for (int extra : {15, -15}) {
    record.extraGold = extra;
    end->open(record);
    ASSERT_TRUE(t.until([&] { return t.find("trend"); }));
    const auto* sign = static_cast<Sprite*>(t.find("trend"));  // of the gold, which counts first
    EXPECT_EQ(sign->picture(), engine::texture("popup/gameend/blue.png"));
    ASSERT_TRUE(t.until([&] { return t.findText("15"); }, 15));
    EXPECT_EQ(sign->picture(), engine::texture(extra > 0 ? "popup/gameend/green.png" : "popup/gameend/red.png"));
    end->close();
  }
}

TEST_F(Result, GoldForGoalsStaysOutOfAPrizeInDiamonds) {
  match = {.stakeMatch = true, .prizeInDiamonds = true, .prize = 20};
  record.goldStat = {.base = 8000, .delta = 20};
  record.extraGold = 15;
  end->open(record);
  t.step(14 * 60);
  EXPECT_TRUE(t.findText("8.020"));
}

TEST_F(Result, ACanceledMatchWithoutPrizeShowsAtOnceAndClosingEndsTheRewards) {
  match = {.stakeMatch = true};
  record.draw();
  record.withoutPoints = true;
  end->open(record);
  t.step(30);
  EXPECT_TRUE(t.findText("Canceled"));
  record.opponentResult.rank = 4321;
  end->updateRanks();
  EXPECT_TRUE(t.findText("4.321"));

  end->close();
  end->updateRanks();
  EXPECT_FALSE(end->ownFigure());
  const int ticks = timesPlayed(t, "kix.wav");
  t.step(300);
  EXPECT_EQ(timesPlayed(t, "kix.wav"), ticks);
}

TEST_F(Result, ADrawnGameOfASeriesSharesThePotAndShowsTheHistory) {
  match = {.multiplayerMatch = true, .stakeMatch = true, .prize = 1400};
  server.answer(command::matchHistory, [](const Json&) { return R"({"result":{"matches":{"11":58}}})"; });
  record.normal();
  record.matchesToWin = 2;
  end->open(record);
  ASSERT_TRUE(t.comes([&] { return t.findText("58"); }));
  EXPECT_LT(t.findText("58")->toScreen({}).x, .5_w);
  EXPECT_EQ(server.latest(command::matchHistory).dump(), R"({"userid":"11","opponentId":"22"})");
  t.step(180);
  EXPECT_TRUE(t.findText("2 matches to win"));
  EXPECT_TRUE(t.findText("700"));
  EXPECT_FALSE(t.findText("8.000"));
  EXPECT_EQ(timesPlayed(t, "forGoldWin.wav") + timesPlayed(t, "forGoldLose.wav"), 0);
}

TEST_F(Result, OnlyAWonTeamMatchFillsTheChestAndTeamsStandInPlaceOfRanks) {
  match = {.teamLeagueMatch = true};
  record.ownResult.teamName = "Owls";
  delegate()->numbers["clanWarsChestPrice"] = 7500;
  for (bool won : {false, true}) {
    TeamManager::getInstance()->lastTeamMatchWon = won;
    end->open(record);
    end->updateRanks();
    EXPECT_EQ(t.until([&] { return t.findText("7500"); }, 6), won);
    EXPECT_TRUE(t.findText("Owls"));
    EXPECT_FALSE(t.findText("1.234"));
    end->close();
  }
}

TEST_F(Result, ATapOnATeamShowsItsSheetAboveTheResult) {
  server.answer(command::teamDetail, [](const Json&) { return R"({"status":"ok","result":{"clan":{"id":8,"name":"Foxes United"}}})"; });
  match = {.teamLeagueMatch = true};
  record.opponentResult.teamName = "Foxes";
  record.opponentResult.teamId = 8;
  end->open(record);
  t.step(20);
  t.tap(t.findText("Foxes"));
  ASSERT_TRUE(t.comes([&] { return t.findText("Foxes United"); }));
  EXPECT_EQ(server.latest(command::teamDetail).text("clanid"), "8");
  PopupManager::getInstance()->openStack().back()->close();
  t.step(2);
  EXPECT_FALSE(t.findText("Foxes United"));
  EXPECT_TRUE(t.find("home"));
}

TEST_F(Result, OffersRematchOnceThenNextMatchAndHome) {
  int rematches = 0;
  int nexts = 0;
  end->onReMatch([&] { ++rematches; });
  end->onNextMatch([&] { ++nexts; });
  record.opponentResult.userId.clear();
  end->open(record);
  platform::activity().calls.clear();
  tap("opponentProfile");
  EXPECT_TRUE(platform::activity().calls.empty()) << "a robot has no profile";
  tap("rematch");
  tap("nextMatch");
  tap("nextMatch");
  EXPECT_FALSE(t.find("rematch"));
  EXPECT_EQ(std::pair(rematches, nexts), std::pair(1, 2));

  match.teamLeagueMatch = true;
  tap("home");
  EXPECT_EQ(delegate()->pageParams["openTeamMatch"], "OK");
}

TEST_F(Result, SurvivesAMonkey) {
  letMonkeyLoose(t, {.server = &server, .open = [this] {
                       match = {.stakeMatch = true, .prize = 400};
                       (new PopupGameEnd)->setUp()->open(wonThreeToOne);
                     }});
}

}  // namespace
