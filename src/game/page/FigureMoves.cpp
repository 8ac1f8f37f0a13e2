#include "FigureMoves.h"

#include "Match.h"
#include "core/AudioManager.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"

namespace {
// A head-butt counts down in steps; it lands half way.
constexpr int buttStarts = 11, buttLands = 5;
}  // namespace

void playOneOf(const char* pattern, int count) { sound(sformat(pattern, 1 + engine::roll(count))); }

void FigureMoves::stepAnimationsForPlayer(int side, float frames, int wholeFrames) {
  stepLeg(side, frames);
  MatchBody& body = match_.stage.player(side)->body;
  if (std::abs(body.legAngle) < 30) {
    const bool butts = body.input.kick && canHitEachOther();
    if (butts && body.headButt == 0) body.headButt = buttStarts;
    if ((body.input.kick && !butts) || body.input.kick2) body.swinging = true;
  }
  stepHead(side, frames, wholeFrames);
}

void FigureMoves::stepLeg(int side, float frames) {
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  if (!body.swinging) {
    if (!figure->isComa()) body.legAngle += float(body.input.right - body.input.left) * 4 * frames;
    body.legAngle -= body.legAngle * .15f * frames;
    return;
  }
  body.legAngle -= forward(side) * 15 * frames;
  if (-forward(side) * body.legAngle <= 50) return;
  body.swinging = false;
  figure->onKick();
  hit(side, true);
}

void FigureMoves::stepHead(int side, float frames, int wholeFrames) {
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  if (body.swinging || -forward(side) * body.legAngle >= 30) body.headButt = 0;

  if (!figure->headSways()) {
    const float lean = body.headButt > buttLands ? forward(side) : 0;
    const float share = std::min(1.f, .4f * frames);
    Node* head = figure->headNode();
    head->turn(std::lerp(head->turn(), 40 * lean, share));
    head->pos({std::lerp(head->pos().x, 20 * lean, share), head->pos().y});
  }

  const int before = std::exchange(body.headButt, std::max(0, body.headButt - wholeFrames));
  if (before > buttLands && body.headButt <= buttLands) hit(side, false);
}

void FigureMoves::headTheBall(int side) {
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  const float headY = body.y + (figure->playerScale() - 1) * 15;
  const bool before = forward(side) * (match_.ball.x - body.x) > 10 && match_.ball.y > headY - 10;
  if (before && headY > standY && !figure->isFrozen() && body.headButt == 0) body.headButt = buttStarts;
}

void FigureMoves::rest(int side) {
  PlayerActor* figure = match_.stage.player(side);
  figure->body.headButt = 0;
  figure->body.legAngle = 0;
  figure->body.swinging = false;
  figure->headNode()->turn(0);
  figure->headNode()->pos({});
}

bool FigureMoves::canHitEachOther() const {
  const PlayerActor* one = match_.stage.player1;
  const PlayerActor* two = match_.stage.player2;
  if (one->isFrozen() || two->isFrozen() || one->body.y != standY || two->body.y != standY || !two->visible()) return false;
  const float gap = two->body.x - one->body.x;
  return gap > 0 && gap < (one->playerScale() + two->playerScale()) * 20;
}

void FigureMoves::hit(int attacker, bool legHit) {
  if (!canHitEachOther() || !match_.context.rules().hits) return;
  checkHitSound();
  if (!match_.context.onlineRunning) damageOtherPlayer(attacker, legHit);
}

void FigureMoves::checkHitSound() {
  if (hitSoundFrames > 0) return;
  hitSoundFrames = 10;
  playOneOf("hit%i.wav", 4);
}

void FigureMoves::damageOtherPlayer(int attacker, bool legHit) {
  const MatchStage& stage = match_.stage;
  stage.player(otherSide(attacker))->playerDamage(stage.player(attacker)->isSizeUp(), legHit);
  auto& bot = match_.computer.offlineAI;
  if (bot && match_.context.setup.robotMatch && attacker == match_.context.mySide) bot->hitBack = true;
}

void FigureMoves::playKickSound() {
  if (engine::seconds() - lastKickSoundTime_ <= .15) return;
  lastKickSoundTime_ = engine::seconds();
  playOneOf("kick%i.wav", 8);
}

void FigureMoves::playBallSound(const char* kind) {
  if (match_.context.ballSounds && match_.stage.ball->visible()) sound(sformat("%s%i.wav", kind, 1 + engine::roll(3)));
}
