#include "RewardSequence.h"

#include <cstdlib>

#include "PotPour.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Sums.h"
#include "engine/App.h"
#include "net/SocketTCP.h"
#include "progress/bags/Api.h"
#include "progress/missions/Api.h"
#include "teams/service/Api.h"
#include "teams/weekend/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

Action RewardSequence::step(void (RewardSequence::*next)()) {
  return call([this, next] { (this->*next)(); });
}

void RewardSequence::start() {
  const MatchSetup& match = delegate()->match;
  auto goOn = [this, &match](float pause) {
    if (match.stakeMatch) run(sequence(delay(pause), step(&RewardSequence::pointToWinner)));
    if (!match.multiplayerMatch) run(sequence(delay(pause), step(&RewardSequence::countUp)));
  };
  if (!match.stakeMatch || view_.pot.amount == 0) return goOn(.01f);
  view_.figuresGroup->add<PotPour>(view_, match.prizeInDiamonds, [goOn] { goOn(.82f); });
}

void RewardSequence::pointToWinner() {
  auto arrow = [this](const char* picture, float x, float turn) {
    auto* sprite = view_.content->add<Sprite>({.at = {x, view_.rewardLabel->pos().y}, .height = 15_u}, picture);
    sprite->turn(turn);
    fx::popIn(sprite, 2);
  };
  const EndRecord& record = view_.record;
  if (record.potIsOwn() || record.potIsShared())
    arrow("popup/gameend/green.png", -80_u, -90);
  else
    arrow("popup/gameend/red.png", 80_u, -90);
  if (record.potIsShared()) arrow("popup/gameend/green.png", 80_u, 90);
  sound("kix.wav");
}

Action RewardSequence::counting(const StatRow& stat, CountPlan plan, const EndView::Row& row) {
  auto tick = [this, &stat, plan, &row] {
    counted_ = plan.next(counted_);
    EndView::showValue(row, stat, counted_);
    sound("kix.wav");
  };
  auto done = [this, &row] {
    counted_ = 0;
    fx::popIn(row.deltaGroup, 2);
  };
  return sequence(repeat(plan.ticks, sequence(delay(.1f), call(tick))), call(done));
}

void RewardSequence::countUp() {
  const EndRecord& record = view_.record;
  run(sequence(counting(record.goldStat, CountPlan::inTenths(record.goldStat.delta), view_.gold), delay(.25f),
               counting(record.fansStat, CountPlan::inTenths(record.fansStat.delta), view_.fans), delay(.25f),
               counting(record.pointsStat, CountPlan::oneByOne(record.pointsStat.delta), view_.points), delay(.2f),
               step(&RewardSequence::checkGiveExtraGold)));
}

void RewardSequence::checkGiveExtraGold() {
  const int extra = view_.record.extraGold;
  if (extra == 0 || delegate()->match.prizeInDiamonds) return checkForTeamMatchGold();  // the row shows diamonds, so gold can't be added
  sound(extra > 0 ? "correct.wav" : "wrong.wav");
  (extra > 0 ? view_.own : view_.opponent).score->run(blink(3, .7f));
  run(sequence(delay(.7f), step(&RewardSequence::showExtraGold),  //
               delay(.25f), step(&RewardSequence::payExtraGold),  //
               delay(.2f), step(&RewardSequence::checkForTeamMatchGold)));
}

void RewardSequence::showExtraGold() {
  const int extra = view_.record.extraGold;
  const int gain = saturatedSum(view_.record.goldStat.delta, extra);
  EndView::Row& row = view_.gold;
  sound(extra > 0 ? "gather.wav" : "wrong.wav");
  const bool stakes = delegate()->match.stakeMatch;
  if (stakes && extra > 0) {
    const Place beside{.at = {58_u, view_.rewardLabel->pos().y + 16_u}, .anchor = corner::left};
    const TextStyle style = look(12_u, {233, 238, 0}).outlined(1.2_u, {20, 33, 61}).within(30_u);
    fx::popIn(addText(view_.content, beside, "+" + to_string(extra), style), 2);
    return;
  }
  EndView::showDelta(row, view_.trend(gain), gain);
  row.delta->visible(true);
  stakes ? fx::popIn(row.deltaGroup, 2) : fx::jump(row.deltaGroup, 2);
}

void RewardSequence::payExtraGold() {
  const int extra = view_.record.extraGold;
  const StatRow& stat = view_.record.goldStat;
  const bool stakes = delegate()->match.stakeMatch;
  if (extra > 0 || !stakes) sound(extra > 0 ? "gather.wav" : "wrong.wav");
  EndView::showValue(view_.gold, stat, saturatedSum(stat.delta, extra));
  fx::jump(view_.gold.value);
  if (!stakes || extra < 0) return;
  view_.rewardLabel->text(intFormat(saturatedSum(view_.prizeShown(), extra)));
  fx::jump(view_.rewardLabel);
}

void RewardSequence::blinkTitle(Fn then) {
  sound("correct.wav");
  view_.titleLabel->run(sequence(blink(2, .3f), call(std::move(then))));
}

void RewardSequence::checkForTeamMatchGold() {
  if (!delegate()->match.teamLeagueMatch || !TeamManager::getInstance()->lastTeamMatchWon) return checkForTimedBag();
  Node* gain = view_.content->add<Node>({.at = view_.titleLabel->pos() + Vec2{0, .09_h}});  // clear of the title
  Label* amount = addText(gain, {}, to_string(delegate()->number("clanWarsChestPrice")), look(25_u));
  Sprite* coin = gain->add<Sprite>({.at = {amount->size().x / 2 + .01_h, 0}, .anchor = corner::left, .height = .09_h},
                                   "page/purchase/goldParticle.png");
  const Action rise = sequence(delay(.2f), together(fadeTo(0, .6f), moveBy({0, .05_h}, .6f)));
  amount->run(rise);
  coin->run(rise);
  blinkTitle([this] { TeamMatchChest::receiveGold(3, guard(alive, [this] { checkForTimedBag(); })); });
}

void RewardSequence::checkForTimedBag() {
  if (!view_.record.isWon() || !TimedBag::canReceiveBalls()) return checkMissions();
  blinkTitle([this] { TimedBag::receiveBall(1, guard(alive, [this] { checkMissions(); })); });
}

void RewardSequence::checkMissions() {
  if (DailyMissionManager::getInstance()->isNewMissionAchived()) delegate()->mainSocket->connectToLobby(guard(alive, showMissions_));
}
