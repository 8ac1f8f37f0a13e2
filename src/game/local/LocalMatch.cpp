// The order of a step, the clock and the goals. How the figures move and meet the ball is in LocalPlayers.cpp.
#include "LocalMatch.h"

#include <cmath>

#include "GuardedScore.h"
#include "TimeUp.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/page/Match.h"
#include "rooms/cups/Api.h"

void LocalMatch::begin() {
  MatchContext& context = match_.context;
  match_.computer.initOfflineAI();
  match_.ball.onBounce = [this](BallPhysics::Surface surface) {
    match_.moves.playBallSound(surface == BallPhysics::Surface::post ? "post" : "bounce");
  };
  for (int side : {1, 2}) match_.stage.player(side)->body.own = side == context.mySide;

  if (context.has(RoomFeature::refereeEndsAnyTime)) context.setup.matchTime = 15 + engine::roll(100);
  secondsLeft = context.localRules.timed ? float(context.setup.matchTime) : noTimeLimit;
  elapsedTime = 0;
  const int headStart = std::max(0, context.objective().startScoreOpponent);
  setScores(context.mySide == 1 ? 0 : headStart, context.mySide == 1 ? headStart : 0);
}

void LocalMatch::step() {
  MatchContext& context = match_.context;
  const MatchStage& stage = match_.stage;
  if (!match_.computer.offlineAI) return;
  const bool opponentPlays = !match_.tutorial.trainsAlone();
  if (opponentPlays) {
    runClock();
    showClock();
    if (context.menuPaused) return;  // that was the final whistle
    match_.computer.step();
  }
  if (context.resetFrames > 0) --context.resetFrames;

  match_.controls.steer();
  for (int side : {1, 2}) stepPlayerPhysics(side);
  if (opponentPlays) pushApart();
  stepBall();
  stepOfflinePlayer(1);
  if (opponentPlays) {
    stepOfflinePlayer(2);
    freeWedgedBall();
  }

  if (match_.ball.speed() < 5) stage.fireball->stop();
  match_.powers.countDown(stepSeconds);
  match_.computer.usePower();
  match_.powers.burnFuse(stepSeconds);
  match_.powers.animateExplosion(1);
  for (int side : {1, 2}) {
    match_.moves.stepAnimationsForPlayer(side, 1, 1);
    Input& input = stage.player(side)->body.input;
    input.jump = input.kick = input.kick2 = false;
  }
  keepInField();

  if (goalPauseFrames <= 0) return checkGoal();
  --goalPauseFrames;
  if (goalPauseFrames <= 0) afterGoalPause();
}

void LocalMatch::clearAway() {
  MatchStage& stage = match_.stage;
  match_.context.matchOver = true;
  match_.controls.fadeOut();
  match_.view.hideKickEffects();
  stage.scoreBoard->hide();
  stage.menuInGame->visible(false);
  stage.hideWarningSigns();
  stage.hideReferees();
}

void LocalMatch::setScores(int score1, int score2) {
  GameManager::setEncryptedData(scoreCounter(1), score1);
  GameManager::setEncryptedData(scoreCounter(2), score2);
  match_.goals.announceScore(score1, score2);
}

void LocalMatch::failObjective() {
  if (match_.context.matchOver) return;
  ZebCupManager::getInstance()->objective.failed = true;
  endMatch();
}

void LocalMatch::runClock() {
  const MatchContext& context = match_.context;
  const bool lastLesson = match_.tutorial.tutorialStep == TutorialCourse::Step::realMatch;
  if ((!context.setup.tutorialMatch || lastLesson) && goalPauseFrames <= 0) {
    if (context.localRules.timed)
      secondsLeft -= stepSeconds;
    else
      elapsedTime += stepSeconds;
  }
  if (secondsLeft < 0) timeUp(match_);
}

void LocalMatch::showClock() {
  const MatchContext& context = match_.context;
  ScoreBoard* board = match_.stage.scoreBoard;
  const int wholeSecondsLeft = int(std::ceil(secondsLeft));
  board->setTime(context.localRules.timed ? wholeSecondsLeft : int(elapsedTime));
  const int own = match_.stage.useItemMenu->powersLeft();
  const int others = int(match_.computer.offlineAI->stock.size());
  board->setP1Ticks(context.mySide == 1 ? own : others);
  board->setP2Ticks(context.mySide == 1 ? others : own);
  match_.powers.showDiamondSpecialItems(wholeSecondsLeft, true);
}

void LocalMatch::stepBall() {
  const MatchContext& context = match_.context;
  const MatchStage& stage = match_.stage;
  match_.ball.pitch = {.rules = context.localRules,
                       .extraWidth = context.stadiumExtraSize.x,
                       .extraHeight = context.stadiumExtraSize.y,
                       .crossbars = {stage.player1->getGoalAreaY(), stage.player2->getGoalAreaY()}};
  if (stage.ball->visible()) match_.ball.step();
}

void LocalMatch::checkGoal() {
  MatchContext& context = match_.context;
  const BallPhysics& ball = match_.ball;
  const int goalSide = ball.x < 0 ? 1 : 2;
  if (std::abs(ball.x) <= goalLine + context.stadiumExtraSize.x || ball.y >= match_.stage.player(goalSide)->getGoalAreaY()) return;
  context.lastGoalSide = goalSide;
  goalPauseFrames = 120;
  OfflineAI& bot = *match_.computer.offlineAI;
  if (goalSide == context.mySide)
    bot.scoredGoal();
  else
    bot.lostGoal();
  match_.goals.goal(bot.score1, bot.score2);
}

void LocalMatch::afterGoalPause() {
  const MatchContext& context = match_.context;
  const int goalLimit = context.localRules.goalLimit;
  if (goalLimit > 0 && std::max(context.lastScore1, context.lastScore2) >= goalLimit) return endMatch();
  if (match_.tutorial.goesOnAfterGoal()) return;
  match_.goals.resetBall();
  if (!match_.tutorial.practisesKicks()) match_.goals.onEventRemoteResetPositions();
  if (context.has(RoomFeature::chaos)) match_.after(.25f, [this] { match_.powers.useRandPower(); });
}
