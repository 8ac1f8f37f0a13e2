#include "TutorialCourse.h"

#include "account/login/Api.h"
#include "core/Bridge.h"
#include "engine/Particles.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/items/Api.h"
#include "game/page/Match.h"
#include "game/skills/Api.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

constexpr int rightGoal = 2;
constexpr float untilFurtherNotice = 99999;

Json tutorialSettings() {
  const Body settings{{"p1supporters", 60},
                      {"p2supporters", 60},
                      {"goalarea", "1"},
                      {"ball", "2"},
                      {"p1items", keysOf({match::Item::GoalLarge, match::Item::Freeze})},
                      {"p2items", keysOf({})}};
  return Json::parse(settings.text());
}

}  // namespace

void TutorialCourse::prepare() {
  MatchStage& stage = match_.stage;
  Bridge::getInstance()->reportGAIEvent("tutorial_begin", "", "");
  stage.menuInGame->visible(false);
  match_.context.mySide = 1;
  for (int side : {1, 2}) {
    PlayerSkillManager::getInstance()->setSkillLevels(side, {});  // clears those of an earlier match
    stage.player(side)->updateScale();
  }
  match_.local.begin();
  OfflineAI& bot = *match_.computer.offlineAI;
  bot.mistake = 1;
  bot.handicap = true;

  tutorialStep = Step::moveRight;
  match_.start.onGameSettings(tutorialSettings());
  match_.goals.resetBall();
  match_.goals.resetHeads();
  stage.ball->visible(false);
  stage.scoreBoard->setName1(tr("You"));
  stage.scoreBoard->setName2(tr("Opponent"));
  stage.scoreBoard->setCountry1(Bridge::getInstance()->getCountryCode());
  stage.scoreBoard->setCountry2(Bridge::getInstance()->getCountryCode());
  buildSigns();

  match_.after(1, [this] {
    auto* notice = DialogSimpleAlert::show(tr("Training"), tr("You need to complete the training before starting the game."),
                                           engine::guard(match_.alive, [this] {
                                             match_.stage.menuInGame->visible(true);
                                             match_.stage.shadows[1]->visible(true);
                                             match_.start.onEveryoneReadyStep2();
                                           }));
    notice->setButtonTitle(tr("Start"));
  });
}

void TutorialCourse::buildSigns() {
  using namespace engine;
  moveArea_ = match_.stage.playersLayer->add<Sprite>({.z = -1, .height = 30_u, .hidden = true}, "game/tutorialMoveArea.png");
  moveArea_->run(forever(sequence(fadeTo(255, .35f), fadeTo(20, .35f))));

  const float scale = getSceneScale();
  TextStyle style = look(24_u * scale, {255, 162, 39}).shaded({0, 0, 0, 125}, {1_u, -1_u}).boxed({1_w - .56_h, 70_u * scale});
  style.shrink = true;
  const Place top{.at = {0, .5_h - 32_u}, .anchor = {.5f, .75f}, .hidden = true};
  message_ = addText(match_.page.content(), top, "", style.outlined(1.5_u, {40, 25, 10}));
  style.color = ink::white;
  messageGlow_ = addText(match_.page.content(), top, "", style.plain());
  messageGlow_->run(forever(sequence(fadeTo(0, .5f), fadeTo(150, .5f))));
}

void TutorialCourse::showTutorialMessage(const std::string& text) {
  for (Label* label : {message_, messageGlow_}) {
    label->text(text);
    label->visible(true);
  }
}

void TutorialCourse::hideMessage() {
  message_->visible(false);
  messageGlow_->visible(false);
  match_.hints.hideArrow();
}

void TutorialCourse::done(Step next) {
  tutorialStep = next;
  tutorialFrames_ = 0;
  hideMessage();
  match_.hints.showTutorialTick(true);
}

// ---- Alone on the pitch

void TutorialCourse::step(float frames) {
  MatchStage& stage = match_.stage;
  if (tutorialStep == Step::none || !stage.player1->visible()) return;
  tutorialFrames_ += frames;
  switch (tutorialStep) {
    case Step::moveRight:
    case Step::moveLeft:
      return stepMoving();
    case Step::highKick:
      if (tutorialFrames_ <= 30 || match_.hints.arrowShown()) return;
      stage.ball->visible(true);
      pointAtButton(match_.controls.buttons.kick);
      return showTutorialMessage(tr("Shoot using high shoot button"));
    case Step::afterHighKick:
      if (tutorialFrames_ <= 180) return;
      tutorialStep = Step::lowKick;
      pointAtButton(match_.controls.buttons.lowKick);
      return showTutorialMessage(tr("Shoot using low shoot button"));
    case Step::afterLowKick:
      if (tutorialFrames_ <= 180) return;
      tutorialStep = Step::breakIce;
      stage.player1->freeze(10);
      stage.ball->visible(false);
      return showTutorialMessage(tr("Kick to break the ice"));
    case Step::breakIce:
      if (stage.player1->isFrozen()) return;
      stage.ball->visible(true);
      match_.goals.resetBall();
      return done(Step::afterIce);
    case Step::afterIce:
      if (tutorialFrames_ <= 100) return;
      tutorialStep = Step::scoreAlone;
      return showTutorialMessage(tr("Score a goal"));
    case Step::usePower:
      return pointAtPowers();
    default:
      return;
  }
}

void TutorialCourse::stepMoving() {
  auto pointAt = [this](float x) {
    moveArea_->pos(match_.stage.figurePlace({x, -43}));
    match_.hints.showArrowAtPosition(match_.stage.figurePlace({x, x > 0 ? 40.f : 35.f}));
  };
  if (!moveArea_->visible()) {
    if (tutorialFrames_ <= 30) return;
    moveArea_->visible(true);
    pointAt(150);
    return showTutorialMessage(tr("Move to shown place"));
  }
  const MatchBody& body = match_.stage.player1->body;
  if (body.y != standY || std::abs(body.x * 1_u - moveArea_->pos().x) >= 20_u) return;
  match_.hints.hideTick();
  if (tutorialStep == Step::moveLeft) {
    moveArea_->visible(false);
    return done(Step::highKick);
  }
  tutorialStep = Step::moveLeft;
  match_.hints.showTutorialTick(true);
  pointAt(-150);
}

void TutorialCourse::pointAtButton(const Sprite* button) {
  match_.hints.showArrowAtPosition(button->pos() + Vec2{0, 70_u / getSceneScale()});
}

void TutorialCourse::kicked(bool high) {
  if ((tutorialStep != Step::highKick && tutorialStep != Step::lowKick) || match_.stage.goalBanner->visible()) return;
  if (high != (tutorialStep == Step::highKick)) return match_.hints.showTutorialTick(false);
  done(high ? Step::afterHighKick : Step::afterLowKick);
}

// ---- Goals, and the tasks that they lead to

void TutorialCourse::goalScored() {
  if (match_.context.lastGoalSide != rightGoal) return;
  if (tutorialStep == Step::scoreAlone) done(Step::scoredAlone);
  if (tutorialStep == Step::scoreAgainst || tutorialStep == Step::scoreWithPower) done(tutorialStep);
  if (tutorialStep == Step::scoreWithPower) match_.stage.useItemMenu->visible(false);
}

bool TutorialCourse::goesOnAfterGoal() {
  if (match_.context.lastGoalSide != rightGoal) return false;
  switch (tutorialStep) {
    case Step::scoredAlone:
      announce(Step::scoreAgainst, tr("Score Against The Opponent"), tr("Score a goal against a defending opponent."),
               &TutorialCourse::beginOpponent);
      return true;
    case Step::scoreAgainst:
      announce(Step::usePower, tr("Super Powers"), tr("Score a goal using one of your super powers."), &TutorialCourse::beginPowers);
      return true;
    case Step::scoreWithPower:
      announce(Step::realMatch, tr("Game Time!"), tr("Use what you have learned and win this 90 second game."),
               &TutorialCourse::beginRealMatch);
      return true;
    default:
      return false;
  }
}

void TutorialCourse::announce(Step next, const std::string& title, const std::string& message, void (TutorialCourse::*begin)()) {
  hideMessage();
  match_.context.menuPaused = true;
  match_.local.goalPauseFrames = untilFurtherNotice;
  DialogSimpleAlert::show(title, message, engine::guard(match_.alive, [this, next, begin] {
                            match_.context.menuPaused = match_.stage.menuInGame->isOpen();
                            match_.local.goalPauseFrames = 0;
                            tutorialStep = next;
                            (this->*begin)();
                          }));
}

void TutorialCourse::beginOpponent() {
  const MatchStage& stage = match_.stage;
  stage.player2->rand();
  stage.player2->visible(true);
  stage.shadows[2]->visible(true);
  countIn();
  showTutorialMessage(tr("Score Against The Opponent"));
}

void TutorialCourse::beginPowers() {
  match_.stage.useItemMenu->visible(true);
  match_.goals.resetBall();
  match_.goals.onEventRemoteResetPositions();
  match_.hints.showArrowAtPosition({}, -90);
  pointAtPowers();
  showTutorialMessage(tr("Use a super power"));
}

// The arrow steps back when the powers fan out.
void TutorialCourse::pointAtPowers() {
  const Vec2 onScreen{1_w - (match_.stage.useItemMenu->isOpen() ? 150_u : 100_u), 1_h - 90_u};
  match_.hints.arrowAnchor = match_.stage.controlsLayer->toLocal(onScreen);
}

void TutorialCourse::powerUsed() {
  if (tutorialStep != Step::usePower) return;
  tutorialStep = Step::scoreWithPower;
  match_.hints.hideArrow();
  match_.context.lastGoalSide = 0;
  showTutorialMessage(tr("Score Against The Opponent"));
}

void TutorialCourse::beginRealMatch() {
  const MatchStage& stage = match_.stage;
  stage.useItemMenu->setSelected(keysOf({match::Item::Powershot, match::Item::PlayerUp, match::Item::GoalSmall}));
  stage.useItemMenu->reset();
  stage.useItemMenu->visible(true);
  match_.local.setScores(0, 0);
  match_.local.secondsLeft = 90;
  stage.scoreBoard->setTime(90);
  stage.scoreBoard->visible(true);
  stage.scoreBoard->show();
  countIn();
}

void TutorialCourse::countIn() {
  match_.context.matchStarted = false;
  match_.start.startMatchCounter();
  match_.goals.resetBall();
  match_.goals.onEventRemoteResetPositions();
  match_.context.ballInPlay = false;
  match_.stage.ball->visible(false);
  match_.controls.dim();
}

void TutorialCourse::finish() {
  MatchStage& stage = match_.stage;
  Bridge::getInstance()->reportGAIEvent("tutorial_end", "", "");
  match_.local.clearAway();
  match_.context.endShown = true;
  match_.view.clearTrail();
  stage.fireball->stop();
  setVisible({stage.useItemMenu, stage.ball}, false);
  match_.after(1, openTutorialEnd);
}
