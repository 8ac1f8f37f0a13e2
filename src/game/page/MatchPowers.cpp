#include "MatchPowers.h"

#include "Match.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/FPlayerStyle.h"
#include "core/Sums.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/items/Api.h"
#include "game/online/Commands.h"

namespace {

bool befallsTheOther(match::Item power) {
  using enum match::Item;
  return power == Freeze || power == MoveReverse || power == GoalLarge;
}

// Neither the bomb nor the extra time is ever handed out by chance.
std::vector<match::Item> chancePowers(const std::function<bool(match::Item)>& fits) {
  std::vector<match::Item> powers;
  for (const FGameItemInfo& item : gameItems()) {
    const match::Item power = match::itemFromName(item.key);
    if (power != match::Item::ExplodeBall && power != match::Item::PlusTime && fits(power)) powers.push_back(power);
  }
  return powers;
}

// True at the step in which a running timer ends.
bool runsOut(float& seconds, float dt) {
  if (seconds <= 0) return false;
  seconds -= dt;
  if (seconds >= .001f) return false;
  seconds = 0;
  return true;
}

}  // namespace

// ---- Using a power

void MatchPowers::offlineUseItemForPlayer(int side, match::Item power) {
  onEventPlayerAction({.power = power, .player = befallsTheOther(power) ? otherSide(side) : side});
}

void MatchPowers::onEventPlayerAction(const PowerEvent& event) {
  using enum match::Item;
  const MatchContext& context = match_.context;
  const int side = event.player;
  const bool mine = side == context.mySide;
  PlayerActor* figure = match_.stage.player(side);
  switch (event.power) {
    case ExplodeBall:
      enableBomb();
      bombOwner = side;
      if (!context.has(RoomFeature::bombBall)) playNews(mine);
      break;
    case Clone:
      makeClone(side);
      figure->body.cloneTime = duration();
      break;
    case Invisibility:
      goInvisible(side, duration());
      break;
    case PlusTime:
      match_.local.secondsLeft += extraTimeSeconds;
      match_.stage.scoreBoard->plusTime(extraTimeSeconds);
      break;
    case Freeze:
      figure->body.input.resetMovement();
      figure->freeze(event.naturalPower ? float(match::penaltySeconds) : duration());
      break;
    case PlayerUp:
      figure->sizeUp(duration());
      if (!figure->isInvisible()) playNews(mine);
      break;
    case GoalLarge:
      changeGoal(side, match::largeGoal);
      break;
    case GoalSmall:
      changeGoal(side, match::smallGoal);
      break;
    case MoveReverse:
      figure->moveReverse(duration());
      playNews(!mine);
      break;
    case Powershot:
      playNews(mine);
      figure->body.fireShot = true;
      break;
    case BallFreeze:
      freezeBall(duration() * .5f);
      break;
    case None:
      break;
  }
}

float MatchPowers::duration() const { return match_.context.rules().powerSeconds; }

void MatchPowers::playNews(bool goodForUser) const { sound(goodForUser ? "player/item-green.wav" : "player/item-red.wav"); }

void MatchPowers::changeGoal(int side, float scale) {
  match_.goals.sizeGoal(side, scale);
  const float change = scale - match_.goals.baseGoalScale(side);
  if (std::abs(change) > .01f) {
    playNews((change < 0) == (side == match_.context.mySide));
    goalScaleTime[side] = duration();
  } else {
    sound("player/item-normal.wav");
  }
  match_.ball.setLastServerTopPositions();
}

void MatchPowers::goInvisible(int side, float seconds) {
  match_.stage.player(side)->goInvisible(side == match_.context.mySide, seconds);
  match_.stage.shadows[side]->run(engine::fadeTo(0, .2f));
}

void MatchPowers::showSpecialEffect(Vec2 at) {
  const auto& bursts = match_.stage.sizeUpParticles;
  engine::Particles* burst = bursts[nextSizeUpParticle_++ % bursts.size()];
  burst->pos(at);
  burst->restart();
}

void MatchPowers::countDown(float dt) {
  if (match_.ball.frozen && runsOut(ballFreezeTime_, dt)) unFreezeBall();
  for (int side : {1, 2}) {
    if (runsOut(goalScaleTime[side], dt)) changeGoal(side, match_.goals.baseGoalScale(side));
    MatchBody& body = match_.stage.player(side)->body;
    if (body.clone && runsOut(body.cloneTime, dt)) killClone(side);
  }
}

// ---- The bomb

void MatchPowers::enableBomb() {
  const MatchStage& stage = match_.stage;
  if (stage.ball->visible()) showSpecialEffect(stage.ball->pos());
  stage.bombSprite->visible(true);
  stage.bombSprite->pos(stage.ball->pos());
  bombBlinkPhase_ = bombRespawnDelay = 0;
  bombFuse = bombFuseStart = drawFuse();
}

float MatchPowers::drawFuse() const {
  const MatchContext& context = match_.context;
  if (!context.setup.localSimulation()) return 0;
  const match::Rules& rules = context.localRules;
  if (context.customMatch()) return float(rules.bombMin + engine::roll(rules.bombMax - rules.bombMin + 1));
  return float(saturatedSum(delegate()->number("bombMinTime"), engine::roll(delegate()->number("bombMaxTime"))));
}

void MatchPowers::burnFuse(float dt) {
  if (match_.stage.bombSprite->visible()) {
    bombFuse -= dt;
    blinkBomb(dt * 60);
    if (bombFuse < .001f) explodeBall();
  }
  if (runsOut(bombRespawnDelay, dt)) enableBomb();
}

// Ever faster as the fuse burns down.
void MatchPowers::blinkBomb(float frames) {
  Sprite* bomb = match_.stage.bombSprite;
  if (!bomb->visible() || bombFuseStart <= 0) return;
  bombBlinkPhase_ += (bombFuseStart - bombFuse) * 7.5f / bombFuseStart * frames;
  const bool red = int(bombBlinkPhase_ / 20) % 2 == 1;
  if (!red && bomb->tint().g == 0) sound("bombBlink.wav");
  bomb->tint(red ? Color{255, 0, 0} : Color{});
}

void MatchPowers::touchBomb(int side) {
  if (!match_.context.has(RoomFeature::bombBall) && bombOwner == otherSide(side)) explodeBall();
}

void MatchPowers::explodeBall() {
  const MatchStage& stage = match_.stage;
  if (!stage.bombSprite->visible()) return;
  stage.bombSprite->visible(false);
  unFreezeBall();
  sound("explosion.wav");
  stage.explosionSprite->picture(stage.explosionPictures.front());
  stage.explosionSprite->pos(stage.bombSprite->pos());
  stage.explosionSprite->turn(float(engine::roll(360)));
  stage.explosionSprite->visible(true);
  explosionFrames_ = 1;

  if (!match_.context.setup.localSimulation()) return;
  if (match_.context.has(RoomFeature::bombBall)) bombRespawnDelay = float(3 + engine::roll(4));
  for (PlayerActor* figure : {stage.player1, stage.player2}) {
    if (distance({figure->body.x, figure->body.y}, {match_.ball.x, match_.ball.y}) >= match::blastRadius) continue;
    figure->unfreeze();
    figure->comaIn();
  }
}

void MatchPowers::animateExplosion(float frames) {
  const MatchStage& stage = match_.stage;
  if (!stage.explosionSprite->visible()) return;
  constexpr float framesAPicture = 3;
  explosionFrames_ += frames;
  const size_t picture = size_t(explosionFrames_ / framesAPicture);
  if (picture < stage.explosionPictures.size())
    stage.explosionSprite->picture(stage.explosionPictures[picture]);
  else
    stage.explosionSprite->visible(false);
}

// ---- The frozen ball

void MatchPowers::freezeBall(float seconds) {
  if (!match_.context.ballInPlay) return;
  const MatchStage& stage = match_.stage;
  match_.ball.frozen = true;
  match_.ball.vx = match_.ball.vy = 0;
  ballFreezeTime_ = seconds;
  sound("player/freeze/freeze.wav");
  stage.fireball->stop();
  if (stage.ballFreezeSprite->visible()) return;
  stage.ballFreezeSprite->pos(stage.ball->pos());
  stage.ballFreezeSprite->turn(float(engine::roll(360)));
  stage.ballFreezeSprite->visible(true);
}

void MatchPowers::unFreezeBall() {
  if (!std::exchange(match_.ball.frozen, false)) return;
  const MatchStage& stage = match_.stage;
  sound("player/freeze/crack.wav");
  stage.unfreezeParticles->pos(stage.ball->pos());
  stage.unfreezeParticles->restart();
  stage.ballFreezeSprite->visible(false);
  match_.ball.setLastServerTopPositions();
}

// ---- The clone

void MatchPowers::makeClone(int side) {
  killClone(side);
  sound("player/item-normal.wav");
  PlayerActor* figure = match_.stage.player(side);
  figure->unfreeze();
  MatchBody& body = figure->body;
  body.cloneSizedUp = figure->isSizeUp();
  if (!match_.context.onlineRunning) {
    body.cloneX = body.x;
    body.cloneY = body.y;
    body.cloneVy = 0;
    match_.view.forgetLastStep();
  }

  PlayerActor* clone = figure->parent()->add<PlayerActor>()->init(side - 1, true);
  clone->setStyle(figure->getStyle());
  clone->setScale(figure->scale().y);
  clone->setPosition(figure->getPosition());
  clone->addShadow();
  body.clone = clone;
  showSpecialEffect(figure->pos());
}

void MatchPowers::killClone(int side) {
  PlayerActor* clone = std::exchange(match_.stage.player(side)->body.clone, {}).get();
  if (!clone) return;
  sound("player/item-normal.wav");
  showSpecialEffect(clone->pos());
  clone->remove();
}

// ---- Powers by chance, and for diamonds

void MatchPowers::useRandPower() {
  const std::vector<match::Item> pool = chancePowers([](match::Item power) { return power != match::Item::BallFreeze; });
  const int count = int(pool.size());
  if (count < 2 || match_.context.matchOver) return;
  lastRandomPower_ = (lastRandomPower_ + 1 + engine::roll(count - 1)) % count;  // any but the last one
  for (int side : {1, 2}) offlineUseItemForPlayer(side, pool[size_t(lastRandomPower_)]);
}

void MatchPowers::refreshRandomPower() {
  MatchContext& context = match_.context;
  const MatchStage& stage = match_.stage;
  const auto candidates = chancePowers([&](match::Item power) { return match::powerAllowed(context.rules(), power); });
  if (candidates.empty()) return;
  if (auto& bot = match_.computer.offlineAI) {
    bot->stock = {engine::pick(candidates, {})};
    context.selectedItems = keysOf(bot->stock);
  }
  stage.scoreBoard->setP1Ticks(1);
  stage.scoreBoard->setP2Ticks(1);
  if (context.setup.spectating) return;
  stage.useItemMenu->setSelected(keysOf({engine::pick(candidates, {})}));
  stage.useItemMenu->reset();
  stage.useItemMenu->visible(true);
  stage.useItemMenu->open();
}

void MatchPowers::showDiamondSpecialItems(int secondsLeft, bool offer, int count) {
  const MatchContext& context = match_.context;
  const MatchSetup& setup = context.setup;
  if (setup.alone() || setup.specialRoomMatch || setup.multiplayerMatch) return;
  if (secondsLeft < 11 || secondsLeft > 40) return;
  MenuInGameUseItem* menu = match_.stage.useItemMenu;
  const int own = context.score(context.mySide);
  const int other = context.score(context.opponentSide());
  if (!offer) return menu->displayDiamondItems(own > other, count);

  const bool offeredBefore = menu->offerActive();
  menu->showDiamondItems(secondsLeft, own, other);
  if (menu->offerActive() && !offeredBefore && !setup.localSimulation())
    tellBytes(command::emote, {char(diamondNotice + menu->selected().size())}, {.via = delegate()->matchSocket});
}
