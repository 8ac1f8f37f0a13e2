// The countdown, and the whistle at its end.
#include "MatchSettings.h"
#include "MatchStart.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/page/Match.h"
#include "game/stadium/StadiumLook.h"

namespace {

constexpr Rect counterDigits[] = {{0, 0, 89, 135}, {94, 0, 114, 140}, {210, 0, 110, 139}};

const char* kindForAnalytics(const MatchSetup& setup) {
  if (setup.teamLeagueMatch) return "Team League";
  if (setup.cupMatch) return "Cup";
  if (setup.multiplayerMatch) return "Multiplayer";
  return setup.specialRoomMatch ? "Special Room" : "Season";
}

}  // namespace

void MatchStart::startMatchCounter() {
  if (match_.tutorial.tutorialStep == TutorialCourse::Step::moveRight) return startMatch();
  match_.context.lastGoalSide = 0;
  hideMatchCounter();
  match_.stage.counterNode->visible(true);
  for (int value = 2; value >= 0; --value) engine::after(steps_, 2.4f - float(value), [this, value] { showCounterDigit(value); });
  later(3.4f, &MatchStart::endCountdown);
}

void MatchStart::showCounterDigit(int value) {
  using namespace engine;
  Node* counter = match_.stage.counterNode;
  if (value < 0 || value > 2 || !counter->visible()) return;
  if (digit_) {
    digit_->stopActions();
    digit_->run(sequence(scaleTo(0, .5f), removeSelf()));
    digit_->children()[0]->run(fadeTo(0, .3f));
  }
  digit_ = counter->add<Node>({.scale = .5f});
  digit_->run(scaleTo(1, 1, ease::sineInOut));
  auto* picture = digit_->add<Sprite>({.height = counterDigits[value].h * 1_u}, Art{"game/counter.png", counterDigits[value]});
  picture->opacity(0);
  picture->run(fadeTo(255, .25f));
}

void MatchStart::hideMatchCounter() {
  match_.stage.counterNode->visible(false);
  match_.stage.counterNode->removeChildren();
}

void MatchStart::endCountdown() {
  match_.stage.ball->visible(true);
  engine::after(steps_, .25f, [this] {
    const MatchContext& context = match_.context;
    if (context.has(RoomFeature::chaos))
      match_.powers.useRandPower();
    else if (context.has(RoomFeature::opponentSmallGoal))
      match_.powers.onEventPlayerAction({.power = match::Item::GoalSmall, .player = context.opponentSide()});
  });
  startMatch();
}

void MatchStart::startMatch() {
  MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  if (context.matchStarted) return;
  if (step2_.running()) onEveryoneReadyStep2();  // the host has not waited for us
  match_.search.closeScreen();
  engine::dropUnusedTextures();
  hideMatchCounter();
  context.menuPaused &= context.setup.alone() && stage.menuInGame->isOpen();
  context.buttonsHidden = false;
  context.matchStarted = context.ballInPlay = true;
  match_.hints.hideArrow();
  match_.chat.kickOff();

  applyKickOffFeatures();
  sound("start.wav");
  match_.controls.light();
  for (int side : {1, 2}) {
    const bool onFire = context.has(RoomFeature::opponentFireball) && side != context.mySide;
    stage.player(side)->body.fireShot = onFire || context.has(RoomFeature::fireball);
    match_.goals.sizeGoal(side, goalAreaOf(context.gameSettings));
  }
  delegate()->resetGlobalLatency();
  reportStart();
}

void MatchStart::applyKickOffFeatures() {
  const MatchContext& context = match_.context;
  if (context.has(RoomFeature::opponentStartsWithBall)) {
    match_.ball.vx = match_.goals.pushOnKickOff();
    match_.ball.setLastServerTopPositions();
  } else if (context.has(RoomFeature::opponentBig)) {
    match_.stage.opponent()->sizeUp(10);
  } else if (context.has(RoomFeature::opponentInvisible)) {
    match_.powers.onEventPlayerAction({.power = match::Item::Invisibility, .player = context.opponentSide()});
  }
  if (context.has(RoomFeature::bombBall) && context.setup.localSimulation()) match_.powers.enableBomb();
}

void MatchStart::reportStart() const {
  const MatchSetup& setup = match_.context.setup;
  Bridge& bridge = *Bridge::getInstance();
  const bool sponsored = isSponsoredMatch();
  if (sponsored) bridge.reportGAIEvent("Varnholt2", "PlayMatch", "");
  // Only side 1 reports an online match, so that it is counted once.
  if (!setup.localSimulation() && (match_.context.mySide != 1 || setup.spectating)) return;
  if (sponsored) bridge.reportGAIEvent("Varnholt2", "UniqueMatch", "");
  bridge.reportGAIEvent("Start Match", kindForAnalytics(setup), setup.localSimulation() ? "offline" : "online");
}
