#include "GameApp.h"

#include "AudioManager.h"
#include "Delegate.h"
#include "Fonts.h"
#include "FrameRate.h"
#include "Stored.h"
#include "engine/Audio.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"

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
  FrameRate::apply();
  checkRetina();
  delegate()->page("Intro", false);
  engine::after(engine::page()->alive, 2, checkRetina);
  return true;
}

void GameApp::onBackground() {
  delegate()->inBackground = true;
  engine::pauseAllSound();
  if (delegate()->mainSocket) delegate()->mainSocket->enterBackground();
}

void GameApp::onForeground() {
  delegate()->inBackground = false;
  delegate()->justResumed = true;
  AudioManager::getInstance()->setWillResumeAudioOnFirstTouch();
}
