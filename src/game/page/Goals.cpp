#include "Goals.h"

#include "Match.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "engine/Clock.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/ScoreBoard.h"
#include "game/stadium/Stadium.h"
#include "game/start/MatchSettings.h"
#include "progress/missions/Api.h"
#include "rooms/cups/Api.h"

void Goals::build() {
  const MatchStage& stage = match_.stage;
  for (int side : {1, 2}) pictures_[side].build(side, match_.context.stadiumExtraSize.x, stage.goalBackLayer, stage.controlsLayer);
}

// ---- A goal

void Goals::goal(int score1, int score2) {
  MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  if (context.setup.tutorialMatch)
    match_.tutorial.goalScored();
  else if (context.setup.localSimulation() && stage.scoreBoard->goldenGoal)
    match_.after(1.75f, [this] { match_.local.endMatch(); });

  context.ballSounds = context.ballInPlay = false;
  playOneOf("goal%i.wav", 6);
  const int scorer = score1 == context.lastScore1 ? 2 : 1;
  if (context.setup.localSimulation() || scorer == context.mySide) Bridge::getInstance()->reportGAIEvent("Score Goal", "", "");
  if (scorer == context.mySide) {
    playOneOf("score%i.wav", 4);
    reportToMissions();
  } else {
    playOneOf("gol-yedi-%i.wav", 2);
    if (context.objective().giveNoGoals) match_.after(2, [this] { match_.local.failObjective(); });
  }

  match_.powers.bombRespawnDelay = 0;
  stage.stadium->newExcitement(scorer);
  stage.hideReferees();
  showGoal();
  match_.powers.unFreezeBall();
  announceScore(score1, score2);
  checkScoreObjective();
}

void Goals::announceScore(int score1, int score2) {
  match_.context.lastScore1 = score1;
  match_.context.lastScore2 = score2;
  match_.stage.scoreBoard->setScore1(score1);
  match_.stage.scoreBoard->setScore2(score2);
}

void Goals::reportToMissions() {
  if (match_.context.setup.spectating) return;
  const MatchStage& stage = match_.stage;
  const std::pair<bool, const char*> powers[] = {{stage.myPlayer()->isInvisible(), "Invisibility"},
                                                 {stage.myPlayer()->isSizeUp(), "Giant Player"},
                                                 {stage.opponent()->isFrozen(), "Freeze"},
                                                 {stage.opponent()->getGoalAreaScale() > 1, "Large Goal"},
                                                 {match_.powers.moveReverseTimer > 0, "Move Reverse"},
                                                 {stage.fireball->active(), "Power Shot"}};
  auto* missions = DailyMissionManager::getInstance();
  missions->handleEvent(DailyMissionEventType::ScoreGoals, 1, "");
  for (const auto& [inForce, title] : powers)
    if (inForce) missions->handleEvent(DailyMissionEventType::ScoreWithPower, 1, title);
}

void Goals::checkScoreObjective() {
  const MatchContext& context = match_.context;
  const ZebCupObjective& objective = context.objective();
  if (!objective.available || objective.failed) return;
  const int own = context.score(context.mySide);
  const int other = context.score(context.opponentSide());
  const bool exact = objective.exactScorePlayer > 0;
  if (exact && (own > objective.exactScorePlayer || other > objective.exactScoreOpponent)) return match_.local.failObjective();
  const bool met = exact ? own == objective.exactScorePlayer && other == objective.exactScoreOpponent
                         : objective.scoreAtLeast > 0 && own == objective.scoreAtLeast;
  if (met && !match_.hints.lastTickWasCorrect()) match_.hints.showTutorialTick(true);
}

void Goals::showGoal() {
  using namespace engine;
  Sprite* banner = match_.stage.goalBanner;
  const float outside = 1_w / match_.context.fieldScale;
  banner->stopActions();
  banner->visible(true);
  banner->pos({outside, .05_h});
  banner->run(sequence(moveTo({0, .05_h}, .7f, ease::expoOut), delay(.1f), moveTo({-outside, .05_h}, .7f, ease::expoIn),
                       call([banner] { banner->visible(false); })));
}

// ---- The whistle

float Goals::pushOnKickOff() const {
  const MatchContext& context = match_.context;
  const float chance = float(engine::roll(101)) / 100 * 1.5f;
  if (context.has(RoomFeature::opponentStartsWithBall)) return forward(context.mySide) * (3 + chance);
  const float towardsConceded = context.lastGoalSide == 2 ? 1 : -1;
  return towardsConceded * (2.5f + chance);
}

void Goals::resetBall() {
  const MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  const bool pushed = context.setup.localSimulation() && stage.player2->visible();
  match_.ball.launch({.x = 0, .y = match::kickOffY, .vx = pushed ? pushOnKickOff() : 0});
  match_.ball.resetJuggling();

  stage.ball->turn(float(engine::roll(360)));
  stage.ball->pos(stage.ballPlace({match_.ball.x, match_.ball.y}));
  stage.ballFreezeSprite->pos(stage.ball->pos());
  if (stage.ballGhost) stage.ballGhost->visible(false);
  match_.view.forgetLastStep();

  if (!context.setup.localSimulation()) return;
  if (match_.computer.offlineAI) match_.computer.offlineAI->reset();
  stage.fireball->stop();
}

void Goals::onEventRemoteResetPositions() {
  MatchContext& context = match_.context;
  context.resetFrames = MatchContext::framesAfterWhistle;
  match_.stage.hideWarningSigns();
  resetHeads();
  match_.view.clearTrail();
  if (context.has(RoomFeature::randomItem)) match_.powers.refreshRandomPower();
  context.ballInPlay = true;
  sound("start.wav");
  if (context.has(RoomFeature::bombBall) && context.setup.localSimulation()) match_.powers.enableBomb();
}

void Goals::resetHeads() {
  MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  if (!match_.tutorial.trainsAlone() || match_.tutorial.tutorialStep == TutorialCourse::Step::moveRight) resetFigure(1);
  resetFigure(2);
  match_.view.forgetLastStep();

  match_.powers.unFreezeBall();
  if (!context.has(RoomFeature::bombBall)) stage.bombSprite->visible(false);
  stage.hideReferees();
  match_.controls.scheduledJump = context.objective().constantJump;
  context.ballSounds = true;
  match_.view.hideKickEffects();
  match_.wastingReferee.penaltyOffset = engine::roll(match::wasteZones);
  match_.wastingReferee.resetWarnings();

  match_.powers.goalScaleTime = {};
  const bool unequal = context.has(RoomFeature::opponentSmallGoal) && context.gameSettings.has("goalarea");
  for (int side : {1, 2}) sizeGoal(side, unequal ? baseGoalScale(side) : goalAreaOf(context.gameSettings));
  if (context.objective().constantKick) keepKicking();
}

void Goals::resetFigure(int side) {
  const MatchContext& context = match_.context;
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  body.nextPlacementJumps = true;
  if (!context.onlineRunning) {
    body.x = -forward(side) * (float(match::startX) + context.stadiumExtraSize.x);
    body.y = standY;
    body.vy = 0;
    body.input.reset();
    figure->setPosition(match_.stage.figurePlace({body.x, body.y}));
    match_.moves.rest(side);
  }
  figure->normal();
  match_.powers.killClone(side);
  if (context.has(RoomFeature::randomItem) || context.has(RoomFeature::chaos)) body.fireShot = false;
  if (PlayerActor* ghost = match_.stage.ghosts[side]) ghost->visible(false);
}

// Each whistle starts one more of these timers beside the old ones, so that the boots get wilder with every goal.
void Goals::keepKicking() {
  engine::every(match_.alive, .25f, [this] {
    MatchBody& body = match_.stage.myPlayer()->body;
    if (engine::roll(2))
      body.input.kick = body.kickRequest = true;
    else
      body.input.kick2 = body.lowKickRequest = true;
  });
}

void Goals::resetGame() {
  MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  context.ballInPlay = context.matchFound = context.matchOver = false;
  context.resetFrames = 0;
  match_.hold.lift();
  stage.hideWarningSigns();
  stage.fireball->stop();
  match_.local.goalPauseFrames = 0;
  match_.powers.bombRespawnDelay = match_.powers.moveReverseTimer = 0;
  stage.explosionSprite->visible(false);
  AudioManager::getInstance()->effectsHeld = true;  // mutes the sounds with which the last match's powers end
  resetBall();
  resetHeads();
  AudioManager::getInstance()->effectsHeld = false;
  stage.scoreBoard->reset();
  stage.ball->pos({0, 1000_u});
  stage.bombSprite->pos(stage.ball->pos());
}

// ---- The size of the goals

void Goals::scaleGoalArea(int side, float scale) {
  pictures_[side].show(scale, match_.stage.hasSpecialLook(side) && !match_.context.setup.largeStadium);
}

void Goals::sizeGoal(int side, float scale) {
  scaleGoalArea(side, scale);
  match_.stage.player(side)->setGoalAreaScale(scale);
}

float Goals::baseGoalScale(int side) const {
  const MatchContext& context = match_.context;
  const bool small = context.has(RoomFeature::smallGoals) || (context.has(RoomFeature::opponentSmallGoal) && side != context.mySide);
  return small ? .5f : context.rules().goalArea;
}

void Goals::setGoalStyle() {
  for (int side : {1, 2}) {
    pictures_[side].useLargeStadiumStyle();
    scaleGoalArea(side, 1);
  }
}
