#include "Api.h"
#include "Match.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/result/PopupGameEnd.h"
#include "net/SocketTCP.h"
#include "teams/chat/Api.h"

namespace {

Game* activeGame = nullptr;

void prepareGame(Match& match) {
  match.goals.sizeGoal(1, 1);
  match.goals.sizeGoal(2, 1);
  AudioManager::getInstance()->stopBackgroundMusic();
  if (match.context.setup.cupMatch) return match.cup.prepare();
  Bridge::getInstance()->preventNativeAd();
  if (match.context.setup.tutorialMatch) return match.tutorial.prepare();
  match.search.begin();
}

}  // namespace

Ref<Node> Game::createScene() { return engine::make<Game>(); }

Game* Game::current() { return activeGame; }

Game::Game() = default;

Game::~Game() { deactivate(); }

void Game::build() {
  match_ = std::make_unique<Match>(*this);
  activeGame = this;
  Match& match = *match_;
  UserSettings::getInstance()->fullSearchOffered = false;
  match.after(3, closeTeamChat);
  match.link.open();

  match.stage.build();
  match.menus.connect();
  prepareGame(match);
  GameManager::checkRenderBannerTexture();
}

void Game::entered() {
  match_->search.entered();
  engine::dropUnusedTextures();
  match_->controls.listen();
}

void Game::step(float dt) {
  if (activeGame == this) match_->view.update(dt);
}

void Game::leaving() {
  deactivate();
  if (auto* result = match_->stage.popupGameEnd.get()) result->popup->stopActions();
  match_->link.close();
  if (delegate()->pageState != pages::Game) AudioManager::getInstance()->stopBackgroundMusic();
}

void Game::DEACTIVATE() {
  if (!activeGame) return;
  activeGame->match().rematch.leave();
  activeGame->deactivate();
}

void Game::deactivate() {
  if (match_) match_->alive.end();
  if (activeGame == this) activeGame = nullptr;
}

void Game::back() {
  Match& match = *match_;
  MatchContext& context = match.context;
  if (activeGame != this) return;
  if (match.chat.chatOpen) return match.chat.cancelChat();
  if (match.chat.keyCameLate()) return;
  if (context.endShown) return;
  if (context.setup.alone()) return match.menus.back();
  if (match.menus.closeLatest()) return;
  context.backKeyExit = true;
  match.exit.exitAction();
}

void Game::enteredBackground() {
  if (!activeGame) return;
  const Match& match = activeGame->match();
  const MatchSetup& setup = match.context.setup;
  MenuInGame& menu = *match.stage.menuInGame;
  if (setup.alone() && menu.visible() && !menu.isOpen()) menu.toggle();
}

void Game::justCameBackFromBackground() {
  if (!isCurrentlyPlayingMatch() || !delegate()->mainSocket->connected()) return;
  Match& match = activeGame->match();
  // A robot match is paused only once it has ended. Then a clock that stands still is no connection problem.
  if (!match.context.setup.robotMatch || match.context.menuPaused) return;
  if (match.stage.scoreBoard->getSecondsPassedSinceLastTimeChange() > 15) return match.link.connectionProblemCausedExit();
  match.hold.pretend();
}

bool Game::isCurrentlyPlayingMatch() {
  if (!activeGame) return false;
  const MatchContext& context = activeGame->match().context;
  return context.matchFound && context.matchStarted && !context.matchOver;
}

bool Game::isAtStake() {
  if (!activeGame) return false;
  const Match& match = activeGame->match();
  const MatchSetup& setup = match.context.setup;
  return setup.alone() ? !match.context.matchOver : !(setup.spectating || match.exit.costsNothing());
}

void Game::hideButtonsOnTop() {
  match_->stage.smileyNode->hideButton();
  match_->stage.menuInGame->hideButton();
}

void Game::showButtonsOnTop() {
  match_->stage.smileyNode->showButton();
  match_->stage.menuInGame->showButton();
}
