#include "WastingReferee.h"

#include "Match.h"
#include "core/AudioManager.h"
#include "game/figure/PlayerActor.h"
#include "rooms/cups/Api.h"

bool WastingReferee::isInPenaltyArea(int side) const {
  auto advanced = [&](int who) { return forward(side) * match_.stage.player(who)->body.x; };
  return advanced(side) < float(penaltyOffset + match::wasteZoneX) && advanced(otherSide(side)) > match::nobodyNearX;
}

void WastingReferee::watch(int side, float dt) {
  const MatchContext& context = match_.context;
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  const bool warnedAtStepStart = body.warned;
  if (figure->isFrozen() && body.warned) {
    body.warned = false;
    body.areaTime = 0;
  }

  const bool inArea = isInPenaltyArea(side);
  const bool behind = context.score(side) < context.score(otherSide(side));  // a player who is behind gains nothing by wasting time
  if (!behind) {
    body.areaTime = std::max(0.f, body.areaTime + (inArea && !body.warned ? dt : -dt));
    if (body.areaTime > match::warnedAfter) body.warned = true;
    if (!inArea && body.areaTime < match::pardonedBelow) body.warned = false;
  }
  if (body.warned && inArea) {
    body.warnedTime += dt;
    if (body.warnedTime > match::cardAfter) book(side);
  }
  if (body.warned != warnedAtStepStart) warningActionForPlayer(side, body.warned);
}

void WastingReferee::book(int side) {
  match_.stage.player(side)->resetWarnings();
  cardActionForPlayer(side);
  freezes_[side] = match_.after(match::penaltyAfter, [this, side] {
    if (match_.context.ballInPlay && !match_.context.matchOver)
      match_.powers.onEventPlayerAction({.power = match::Item::Freeze, .player = side, .naturalPower = true});
  });
}

void WastingReferee::resetWarnings() {
  for (int side : {1, 2}) {
    freezes_[side].stop();
    if (!match_.context.onlineRunning) match_.stage.player(side)->resetWarnings();
  }
}

bool WastingReferee::mayAct() const { return match_.context.ballInPlay && match_.context.resetFrames <= 0; }

void WastingReferee::warningActionForPlayer(int side, bool on) {
  const auto& signs = match_.stage.warningSigns;
  if (on && !mayAct()) return;
  if (on && !signs[1]->visible() && !signs[2]->visible()) sound("player/warning.wav");
  signs[side]->stopActions();
  signs[side]->visible(on);
  if (on) signs[side]->run(engine::forever(engine::sequence(engine::fadeTo(255, .2f), engine::fadeTo(100, .2f))));
}

void WastingReferee::cardActionForPlayer(int side) {
  using namespace engine;
  const MatchContext& context = match_.context;
  Node* referee = match_.stage.referees[side];
  if (!mayAct() || referee->visible()) return;
  const Vec2 edge{-forward(side) * .5_w, .075_h};
  const Vec2 outside = edge - Vec2{forward(side) * referee->children().front()->box().w, 0};
  referee->visible(true);
  referee->pos(outside);
  // A goal or a whistle on the way stops these actions.
  referee->run(sequence(delay(.45f), moveTo(edge, .3f, ease::in(.75f)), call([this, side] { showCard(side); }), delay(.5f),
                        moveTo(outside, .25f), call([referee] { referee->visible(false); })));
  if (side != context.mySide || !context.objective().getNoCardsFromRefree) return;
  ZebCupManager::getInstance()->objective.failed = true;  // at once: the final whistle may come first
  match_.after(2, [this] { match_.local.failObjective(); });
}

void WastingReferee::showCard(int side) {
  using namespace engine;
  sound("player/refree-whistle.wav");
  const Vec2 unit = Vec2{forward(side), 1} * 1_u * getSceneScale();
  auto* card = match_.stage.referees[side]->add<Sprite>({.at = Vec2{27, 60} * unit, .height = 25 * unit.y}, "game/yellowCard.png");
  card->flip(side == 2);
  const Action flies = together(scaleBy(1.25f, .45f), moveBy(Vec2{70, -80} * unit, .45f), sequence(delay(.25f), fadeTo(0, .2f)));
  card->run(sequence(flies, removeSelf()));
}
