#include "OnlineEffects.h"

#include <cmath>

#include "core/AudioManager.h"
#include "engine/Particles.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/ScoreBoard.h"
#include "game/page/Match.h"

using match::EventKind;

namespace {

void ballTouched(Match& match, const match::Event& event) {
  namespace touch = match::touch;
  const bool kicked = event.value & touch::kick;
  if (kicked || std::hypot(match.ball.vx, match.ball.vy) > 1) match.moves.playKickSound();
  if (event.value & touch::powershot) {
    sound("player/fireball.wav");
    if (!match.ball.frozen) match.stage.fireball->start();
  }
  if (event.player < 0 || (event.value & touch::clone) || !(kicked || (event.value & touch::airborne))) return;
  const int side = match::sideOf(event.player);
  match.view.showKickEffect(side);
  if (!kicked) match.moves.headTheBall(side);
}

void showFigureEffects(Match& match, int side, const match::PlayerState& player) {
  PlayerActor& figure = *match.stage.player(side);
  const bool mine = side == match.context.mySide;

  if (player.frozenTime > 0 && !figure.isFrozen()) {
    figure.body.input.resetMovement();
    figure.freeze(float(player.frozenTime));
  }
  if (player.frozenTime <= 0 && figure.isFrozen()) figure.unfreeze();

  if (player.sizeUpTime > 0 && !figure.isSizeUp()) {
    figure.sizeUp(float(player.sizeUpTime));
    if (!figure.isInvisible()) match.powers.playNews(mine);
  }
  if (player.sizeUpTime <= 0 && figure.isSizeUp()) figure.sizeNormal();

  if (player.invisibleTime > 0 && !figure.isInvisible()) match.powers.goInvisible(side, float(player.invisibleTime));
  if (player.invisibleTime <= 0 && figure.isInvisible()) figure.goVisible();

  if (player.reverseTime > 0 && !figure.isMoveReverse()) {
    figure.moveReverse(float(player.reverseTime));
    match.powers.playNews(!mine);
  }
  if (player.reverseTime <= 0 && figure.isMoveReverse()) figure.moveNormal();

  if (player.comaTime > 0 && !figure.isComa()) figure.comaIn();
  if (player.comaTime <= 0 && figure.isComa()) figure.comaOut();

  if (player.cloneTime > 0 && !figure.body.clone) match.powers.makeClone(side);
  if (player.cloneTime <= 0 && figure.body.clone) match.powers.killClone(side);

  figure.body.fireShot = player.powershot;
  figure.body.damage = float(player.damage);
  figure.body.warned = player.wasting;
  if (player.wasting != match.stage.warningSigns[side]->visible()) match.wastingReferee.warningActionForPlayer(side, player.wasting);
}

void showGoalSize(Match& match, int side, float scale) {
  constexpr float slack = .01f;
  if (std::abs(scale - match.stage.player(side)->getGoalAreaScale()) <= slack) return;
  match.goals.sizeGoal(side, scale);
  if (!match.context.ballInPlay) return;
  if (std::abs(scale - 1) <= slack)
    sound("player/item-normal.wav");
  else
    match.powers.playNews((scale < 1) == (side == match.context.mySide));
}

void showBallEffects(Match& match, const match::State& state) {
  MatchPowers& powers = match.powers;
  if (state.ballFreezeTime > 0 && !match.ball.frozen) powers.freezeBall(float(state.ballFreezeTime));
  if (state.ballFreezeTime <= 0 && match.ball.frozen) powers.unFreezeBall();

  engine::Particles& fire = *match.stage.fireball;
  if (state.fireball && !fire.active() && !match.ball.frozen) fire.start();
  if (!state.fireball && fire.active()) fire.stop();

  Sprite& bomb = *match.stage.bombSprite;
  if (!state.bombArmed) {
    if (!match.context.has(RoomFeature::bombBall) || state.phase != match::Phase::Pause) bomb.visible(false);
    return;
  }
  if (!bomb.visible()) powers.enableBomb();
  powers.bombOwner = match::sideOf(state.bombOwner == 1);
  powers.bombFuse = float(state.bombFuse);
  powers.bombFuseStart = float(state.bombFuseTotal);
}

}  // namespace

void onlineEvent(Match& match, const match::Event& event) {
  const MatchContext& context = match.context;
  const int side = match::sideOf(event.player);  // 0: nobody's
  const bool mine = side == context.mySide;
  switch (event.kind) {
    case EventKind::BallTouched:
      return ballTouched(match, event);
    case EventKind::KickPressed: {
      Input& input = match.stage.player(side)->body.input;
      input.kick |= bool(event.value & match::kickKey::high);
      input.kick2 |= bool(event.value & match::kickKey::low);
      return;
    }
    case EventKind::BallFloor:
    case EventKind::BallWall:
    case EventKind::BallCeiling:
      return match.moves.playBallSound("bounce");
    case EventKind::BallCrossbar:
      return match.moves.playBallSound("post");
    case EventKind::ItemUsed:
      if (match::Item(event.value) == match::Item::Powershot) match.powers.playNews(mine);
      if (match::Item(event.value) == match::Item::PlusTime) match.stage.scoreBoard->plusTime(extraTimeSeconds);
      return;
    case EventKind::WastingCard:
      return match.wastingReferee.cardActionForPlayer(side);
    case EventKind::BombArmed:
      if (!context.has(RoomFeature::bombBall)) match.powers.playNews(mine);
      return;
    case EventKind::BombExploded:
      return match.powers.explodeBall();
    case EventKind::Goal:
      if (side != 0) match.goals.goal(context.lastScore1 + (side == 1), context.lastScore2 + (side == 2));
      return;
    case EventKind::Kickoff:
      return match.goals.onEventRemoteResetPositions();
    case EventKind::MatchStarted:
      return match.start.startMatch();
    case EventKind::GoldenGoal:
      if (!match.stage.scoreBoard->goldenGoal) match.stage.scoreBoard->makeGold();
      return;
    default:
      return;
  }
}

void onlineVisuals(Match& match, const match::State& state) {
  for (int side : {1, 2}) {
    const match::PlayerState& player = state.players[match::playerOf(side)];
    showFigureEffects(match, side, player);
    showGoalSize(match, side, player.goalArea);
  }
  showBallEffects(match, state);
}
