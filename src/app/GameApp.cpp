#include "GameApp.h"

#include <algorithm>

#include "ActivityNews.h"
#include "account/Start.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Fonts.h"
#include "core/FrameRate.h"
#include "core/Stored.h"
#include "engine/Audio.h"
#include "game/Start.h"
#include "game/page/Api.h"
#include "game/skills/Api.h"
#include "net/SocketTCP.h"
#include "progress/Start.h"
#include "progress/bags/Api.h"
#include "progress/wheel/Api.h"
#include "rooms/Start.h"
#include "scenes/Start.h"
#include "scenes/home/Api.h"
#include "social/Start.h"
#include "store/Start.h"
#include "teams/Start.h"
#include "teams/chat/Api.h"

namespace {

// Large pictures for screens that show them.
void choosePictures() {
  auto* d = delegate();
  d->hdCapable = std::min(engine::frame().x, engine::frame().y) > 600;
  if (d->hdCapable && !Stored<bool>("performanceModeEnabled"))
    d->enableRetina();
  else
    d->disableRetina();
}

}  // namespace

bool GameApp::onStart() {
  registerFonts();
  listenToActivity();
  FrameRate::apply();
  choosePictures();
  for (auto start : {startAccount, startScenes, startGame, startStore, startRooms, startTeams, startSocial, startProgress}) start();
  delegate()->page("Intro", false);
  return true;
}

void GameApp::onBackground() {
  delegate()->inBackground = true;
  engine::pauseAllSound();
  delegate()->mainSocket->enterBackground();
  TimedBag::scheduleForgotNotification();
  FortuneWheelButton::scheduleForgotNotification();
  if (delegate()->pageState == pages::Game) Game::enteredBackground();
}

void GameApp::onForeground() {
  auto* d = delegate();
  d->inBackground = false;
  d->justResumed = true;
  if (d->pageState == pages::Modes || d->pageState == pages::Menu || d->pageState == pages::Store) d->checkAutoAcceptMatchRequest();
  if (d->pageState == pages::Modes) {
    ModesScene::updateTimers();
    refreshSkillsPopup();
  } else if (d->pageState == pages::Game) {
    Game::justCameBackFromBackground();
  }
  AudioManager::getInstance()->setWillResumeAudioOnFirstTouch();
}

// Just hangs up, which ends the sessions. The only goodbye that servers know is the logout, and that is for the player to ask for.
void GameApp::onQuit() {
  closeTeamChat();
  auto* d = delegate();
  for (SocketTCP* line : {d->ownMatchSocket.get(), d->retiredMatchSocket.get(), d->mainSocket.get()})
    if (line) line->closeSocket();
}

std::string GameApp::alreadyRunning() const { return tr("Online Brisko is running already."); }
