#include "MenuInGame.h"

#include "HudParts.h"
#include "account/settings/Api.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "ui/Make.h"

namespace {

float settingsClosedX() { return -.5_w - 70_u; }
float settingsOpenX() { return -.5_w - 2_u; }
const char* soundPicture() { return UserSettings::getInstance()->isMuted() ? "button/unmute.png" : "button/mute.png"; }

}  // namespace

MenuInGame::MenuInGame() {
  touchLevel(hudTouchLevel);
  panel_ = add<Node>({.at = {settingsClosedX(), .5_h - 146_u}});
  auto* background =
      panel_->add<Sprite>({.at = {0, 9_u}, .anchor = engine::corner::bottomLeft, .height = 145.5_u}, "popup/ingamesettings/bg.png");
  background->stretch(background->box().w, 133_u);
  muteButton_ = addButton(panel_, {.at = {30_u, 105_u}, .height = 47.5_u, .name = "sound"}, soundPicture(),
                          [this] { openVolume(engine::guard(alive, [this] { onChange(); })); });
  addButton(panel_, {.at = {30_u, 46_u}, .height = 47.5_u, .name = "exit"}, "button/exit.png", [this] {
    close();
    engine::fire(toggled_, false);
    engine::fire(click_, "exit", 0);
  });
  settingsButton_ = addButton(panel_, {.at = {78_u, 110_u}, .z = -5, .height = 51_u, .name = "settings"}, "game/settingsButton.png",
                              [this] { toggle(); });
  settingsButton_->setOpacity(120);
}

void MenuInGame::toggle() {
  const bool opening = !opened_;
  engine::fire(toggled_, opening);
  if (opening)
    open();
  else
    close();
}

void MenuInGame::open() {
  using namespace engine;
  opened_ = true;
  if (delegate()->match.alone()) {  // the match is paused
    settingsButton_->image->stopActions();
    settingsButton_->image->run(forever(sequence(tintTo({125, 125, 125}, .25f), tintTo({}, .25f))));
  }
  settingsButton_->setOpacity(255);
  panel_->pos({settingsClosedX(), panel_->pos().y});
  slideTo(panel_, settingsOpenX());
}

void MenuInGame::close() {
  opened_ = false;
  settingsButton_->image->stopActions();
  settingsButton_->image->tint({});
  settingsButton_->setOpacity(120);
  slideTo(panel_, settingsClosedX());
}

void MenuInGame::showButton() { slideTo(settingsButton_, 78_u); }

void MenuInGame::hideButton() { slideTo(settingsButton_, 70_u - settingsButton_->size().x / 2); }

void MenuInGame::onChange() { muteButton_->setTexture(soundPicture()); }
