#include "GameApp.h"

#include "AudioManager.h"
#include "Bridge.h"
#include "Delegate.h"
#include "Fonts.h"
#include "FrameRate.h"
#include "Stored.h"
#include "engine/Audio.h"
#include "engine/Clock.h"
#include "game/Api.h"
#include "net/SocketTCP.h"
#include "progress/Api.h"
#include "scenes/Api.h"

namespace {

// Large pictures for screens that show them.
void checkRetina() {
  const engine::Vec2 size = engine::frame();
  delegate()->hdCapable = std::min(size.x, size.y) > 600;
  if (delegate()->hdCapable && !Stored<bool>("performanceModeEnabled"))
    delegate()->enableRetina();
  else
    delegate()->disableRetina();
}

}  // namespace

bool GameApp::onStart() {
  registerFonts();
  Bridge::listen();
  FrameRate::apply();
  checkRetina();
  delegate()->page("Intro", false);
  engine::after(engine::page()->alive, 2, checkRetina);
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
    if (auto* skills = PopupPlayerSkills::getActivePopup()) skills->updateData();
  } else if (d->pageState == pages::Game) {
    Game::justCameBackFromBackground();
  }
  AudioManager::getInstance()->setWillResumeAudioOnFirstTouch();
}
