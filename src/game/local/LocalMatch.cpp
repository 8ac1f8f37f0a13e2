// The order of a step, the clock and the goals. How the figures move and meet the ball is in LocalPlayers.cpp.
#include "LocalMatch.h"

#include <cmath>

#include "TimeUp.h"
#include "engine/Particles.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/page/Match.h"

void LocalMatch::step() {
  MatchContext& context = match_.context;
  const MatchStage& stage = match_.stage;
  if (!match_.computer.offlineAI) return;
  const bool opponentPlays = stage.player2->visible();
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

void LocalMatch::runClock() {
  const MatchContext& context = match_.context;
  OfflineAI& bot = *match_.computer.offlineAI;
  const bool lastLesson = match_.tutorial.tutorialStep == TutorialCourse::Step::realMatch;
  if ((!context.setup.tutorialMatch || lastLesson) && goalPauseFrames <= 0) {
    if (context.localRules.timed)
      bot.secondsLeft -= stepSeconds;
    else
      elapsedTime += stepSeconds;
  }
  if (lastLesson) bot.mistake = (bot.secondsLeft + 150) / 240;  // it plays better as the match goes on
  if (bot.secondsLeft < 0) timeUp(match_);
}

void LocalMatch::showClock() {
  const MatchContext& context = match_.context;
  const OfflineAI& bot = *match_.computer.offlineAI;
  ScoreBoard* board = match_.stage.scoreBoard;
  const int secondsLeft = int(std::ceil(bot.secondsLeft));
  board->setTime(context.localRules.timed ? secondsLeft : int(elapsedTime));
  const int own = match_.stage.useItemMenu->powersLeft();
  const int others = int(bot.stock.size());
  board->setP1Ticks(context.mySide == 1 ? own : others);
  board->setP2Ticks(context.mySide == 1 ? others : own);
  match_.powers.showDiamondSpecialItems(secondsLeft, true);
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
  if (goalLimit > 0 && std::max(context.lastScore1, context.lastScore2) >= goalLimit) return match_.computer.endMatch();
  if (match_.tutorial.goesOnAfterGoal()) return;
  match_.goals.resetBall();
  if (!match_.tutorial.practisesKicks()) match_.goals.onEventRemoteResetPositions();
  if (context.has(RoomFeature::chaos)) match_.after(.25f, [this] { match_.powers.useRandPower(); });
}
