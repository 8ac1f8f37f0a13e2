#include "Page.h"

#include "AudioManager.h"
#include "Delegate.h"
#include "engine/Clock.h"
#include "engine/Keys.h"
#include "ui/popups/PopupManager.h"

Page::Page() {
  touchLevel(0);
  root_ = add<Node>({.at = engine::frame() / 2});
  root_->touchLevel(1);
  content_ = root_->add<Node>();
}

Page* Page::current() { return dynamic_cast<Page*>(engine::page()); }

void Page::onEnter() {
  delegate()->setCurrentPage(this);
  engine::dropUnusedTextures();
  engine::after(alive, 2, engine::dropUnusedTextures);
  hearKeys([this](int key, bool down) {
    if (!down) return;
    AudioManager::getInstance()->checkWillResumeAudioOnFirstTouch();  // because somebody who plays by keys may never touch the screen
    if (key == engine::keycode::back) back();
  });
  updates(true);
  build();
}

void Page::back() {
  if (!PopupManager::getInstance()->closeLastPopup()) onBack();
}

void Page::onEntered() {
  delegate()->pageSwitching = false;
  entered();
}

void Page::onLeaving() { leaving(); }

void Page::onExit() {
  PopupManager::getInstance()->closePopupsOf(this);
  const auto* d = delegate();
  if (d->previousPageState == pages::Game && d->pageState != pages::Game) forgetMatch();
}

void Page::update(float dt) {
  content_->visible(!PopupManager::getInstance()->hasActiveFullscreenPopup());
  step(dt);
}
