#include "MatchStage.h"

#include "Atlas.h"
#include "Match.h"
#include "core/Delegate.h"
#include "core/FrameRate.h"
#include "core/LocalizationManager.h"
#include "core/UserSettings.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/items/PopupSelectItems.h"
#include "game/result/PopupGameEnd.h"
#include "game/stadium/Stadium.h"
#include "ui/Make.h"

namespace {

constexpr Rect specialBall{81, 178, 50, 50};

const char* goalBannerPicture() {
  const auto* language = LocalizationManager::getInstance();
  if (language->turkish) return "game/goal-tr.png";
  if (language->arabic) return "game/goal-ar.png";
  return "game/goal-en.png";
}

}  // namespace

MatchStage::MatchStage(Match& match) : match_(match) {}

// Nodes that are added later are drawn in front.
void MatchStage::build() {
  const MatchContext& context = match_.context;
  uiRoot = match_.page.root();
  Node* content = match_.page.content();
  buildMenus();

  stadium = content->add<Stadium>();
  stadium->onTeamStadium = [this] { match_.goals.setGoalStyle(); };
  Node* scoreNode = content->add<Node>({.at = {0, .5_h - 30_u * getSceneScale()}, .scale = getSceneScale()});
  scoreBoard = scoreNode->add<ScoreBoard>({.hidden = context.setup.tutorialMatch});
  world = content->add<Node>({.at = {0, -getSceneOffset()}, .scale = getSceneScaleForStadium()});
  buildField();
  buildBall();
  buildGhosts();
  buildSigns();

  counterNode = content->add<Node>({.hidden = true});
  buildPauseOverlay();
  buildLatency();
  match_.hints.build();
}

void MatchStage::buildMenus() {
  const MatchContext& context = match_.context;
  useItemMenu = uiRoot->add<MenuInGameUseItem>({.z = 990});
  menuInGame = uiRoot->add<MenuInGame>({.z = 1999});
  smileyNode = uiRoot->add<SmileyNode>({.z = 2000, .hidden = true});

  popupGameEnd = (new PopupGameEnd)->setUp();
  popupGameEnd->inGameMenu = menuInGame;
  popupGameEnd->emotePanel = smileyNode;
  const bool noPick = context.has(RoomFeature::noSuperPowers) || context.has(RoomFeature::cannotUsePowers) || context.setup.spectating;
  if (!noPick) popupSelectItems = (new PopupSelectItems)->setUp();
}

Node* MatchStage::addFieldLayer() {
  const float scale = match_.context.fieldScale;
  return world->add<Node>({.at = {0, (1 - scale) * -20_u}, .scale = scale});
}

void MatchStage::buildField() {
  goalBackLayer = addFieldLayer();
  trailBatch = addFieldLayer();
  playersLayer = addFieldLayer();
  controlsLayer = addFieldLayer();
  match_.goals.build();
  match_.controls.createGameButtons();
  effectsLayer = addFieldLayer();

  fireball = playersLayer->add<engine::Particles>({.scale = .5_u}, "fireball.plist");
  fireball->emitter().lifeVar = .2f;
  fireball->stayPut(true);
  fireball->manual(true);

  for (int side : {1, 2}) {
    const bool hidden = match_.context.setup.tutorialMatch;
    shadows[side] = goalBackLayer->add<Sprite>({.z = 1, .height = 20_u, .hidden = hidden}, atlas({110, 20, 40, 20}));
    PlayerActor* figure = playersLayer->add<PlayerActor>({.hidden = true, .name = "player" + to_string(side)})->init(side - 1, true);
    figure->body.stadiumExtra = match_.context.stadiumExtraSize.x;
    figure->updateScale();
    if (side == 1)
      player1 = figure;
    else
      player2 = figure;
  }
  shadowScale = shadows[1]->scale().x;
}

void MatchStage::buildBall() {
  ball = playersLayer->add<Sprite>({.at = {0, 1000_u}, .name = "ball"}, atlas(ballRegion(1)));
  bombSprite = playersLayer->add<Sprite>({.anchor = {.55f, .35f}, .hidden = true}, "game/bomb.png");
  applyBallSize(1);
  const float ballHeight = ball->box().h;
  explosionSprite = playersLayer->add<Sprite>({.height = 10 * ballHeight, .hidden = true}, "game/explosionSprites/1.png");
  for (size_t i = 0; i < explosionPictures.size(); ++i)
    explosionPictures[i] = engine::texture(sformat("game/explosionSprites/%i.png", i + 1));

  for (auto& burst : sizeUpParticles) burst = playersLayer->add<engine::Particles>({.z = 100, .scale = .00125_h}, "sizeup.plist");
  unfreezeParticles = playersLayer->add<engine::Particles>({.z = 100, .scale = .004_h}, "unfreeze.plist");
  ballFreezeSprite = playersLayer->add<Sprite>({.z = 99, .height = .09_h, .hidden = true}, atlas({225, 175, 50, 50}));
}

void MatchStage::buildGhosts() {
  if (delegate()->debugHead) {
    for (int side : {1, 2}) {
      ghosts[side] = effectsLayer->add<PlayerActor>({.hidden = true})->init(side - 1, false);
      ghosts[side]->updateScale();
      ghosts[side]->headSprite()->tint(side == 1 ? Color{0, 0, 255} : Color{255, 0, 255});
    }
  }
  if (delegate()->debugBall) {
    ballGhost = effectsLayer->add<Sprite>({.height = ball->box().h, .hidden = true}, atlas(ballRegion(1)));
    ballGhost->tint({255, 0, 0});
    ballGhost->opacity(100);
  }
}

void MatchStage::buildSigns() {
  const MatchContext& context = match_.context;
  const char* referee = engine::roll(2) ? "game/referee1.png" : "game/referee2.png";
  for (int side : {1, 2}) {
    const Vec2 overGoal{-forward(side) * (220 + context.stadiumExtraSize.x) * 1_u, 80_u};
    warningSigns[side] = controlsLayer->add<Sprite>({.at = overGoal, .height = 52.5_u, .hidden = true}, atlas({122, 48, 32, 70}));

    referees[side] = match_.page.content()->add<Node>({.hidden = true});
    const Vec2 edge = side == 1 ? engine::corner::left : engine::corner::right;
    referees[side]->add<Sprite>({.anchor = edge, .height = .45_h * getSceneScale()}, referee)->flip(side == 2);

    kickEffects[side] = effectsLayer->add<Sprite>({.scale = 1_u, .hidden = true}, Art{"game/kickEffect.png", {0, 0, 50, 50}});
    kickEffects[side]->opacity(200);
  }
  goalBanner = effectsLayer->add<Sprite>({.height = 134_u / context.fieldScale, .hidden = true}, goalBannerPicture());
}

void MatchStage::buildPauseOverlay() {
  pauseOverlay = match_.page.content()->add<Node>({.hidden = true});
  pauseOverlay->add<Box>(Place{.at = {-.5_w, -.5_h}}, Color{0, 0, 0, 120}, engine::frame());
  pauseSpinner = pauseOverlay->add<Sprite>({.height = .2_h}, "loading.png");
  pauseCountdownLabel = addText(pauseOverlay, {}, to_string(delegate()->number("pauseWaitTime")), look(22_u));
  const Place aboveEdge{.at = {0, 20_u - .5_h}, .anchor = engine::corner::bottom};
  pauseTitleLabel = addText(pauseOverlay, aboveEdge, "", look(18_u * getSceneScale()).within(.95_w));
}

void MatchStage::buildLatency() {
  const float size = FrameRate::counterTextSize();
  const TextStyle style = TextStyle{.font = "grobold.ttf", .size = size}.outlined(2, {0, 0, 0, 200});
  Node* content = match_.page.content();
  latencyLabel = addText(content, {.anchor = engine::corner::topRight, .hidden = true}, "", style);
  watchersNode = content->add<Node>({.hidden = true});
  watchersLabel = addText(watchersNode, {.anchor = engine::corner::topRight}, "", style);
  watchersEye = watchersNode->add<Sprite>({.anchor = engine::corner::right, .height = .8f * size}, "game/eye.png");
}

PlayerActor* MatchStage::myPlayer() const { return player(match_.context.mySide); }

PlayerActor* MatchStage::opponent() const { return myPlayer() == player1 ? player2 : player1; }

Vec2 MatchStage::figurePlace(Vec2 field) const { return field * 1_u + Vec2{0, -15_u}; }

Vec2 MatchStage::ballPlace(Vec2 field) const { return field * 1_u + Vec2{0, ballOffsetY}; }

void MatchStage::applyBallSize(float size) {
  ballScale = size * .8f;
  ballOffsetY = 7_u - 2_u * (size - 1);
  ball->fitHeight(20_u * ballScale);
  bombSprite->fitHeight(40_u * ballScale);
}

void MatchStage::showBall(int kind, bool special) { ball->region(special ? specialBall : ballRegion(std::clamp(kind, 1, ballKinds))); }

bool MatchStage::hasSpecialLook(int side) const {
  const MatchSetup& setup = match_.context.setup;
  return (side == 1 ? setup.player1SpecialBundle : setup.player2SpecialBundle) && UserSettings::getInstance()->isSpecialButtonsEnabled();
}

void MatchStage::hideReferees() {
  for (Node* referee : referees) {
    referee->stopActions();
    referee->visible(false);
  }
}

void MatchStage::hideWarningSigns() {
  for (Sprite* sign : warningSigns) {
    sign->stopActions();
    sign->visible(false);
  }
}
