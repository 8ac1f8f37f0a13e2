#include "PopupTutorialEnd.h"

#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/Clock.h"
#include "ui/Make.h"

void PopupTutorialEnd::build() {
  const bool withFacebook = !delegate()->facebookToken.empty();
  content()->scale(1.1f);
  const float width = content()->add<Sprite>({.z = -1, .height = .75_h}, "popup/com/bg-430x320.png")->box().w;
  addText(content(), {.at = {0, 85_u}}, tr("Training Completed!"), look(20_u, ink::peach).within(.85f * width));
  std::string message = tr("Now you are ready to play with real players.");
  if (!withFacebook) message += " " + tr("Login with %s or select your username.", "Facebook");
  addMessage(content(), {.at = {0, .04_h}}, message, .05_h, {270_u, 140_u});

  auto signUp = [this, withFacebook] {
    close();
    engine::after(engine::page()->alive, .1f, [withFacebook] { GameManager::showRegisterDialog(withFacebook); });
  };
  auto* button = addButton(content(), {.at = {0, -70_u}, .height = .125_h}, "button/green-150x50.png",
                           withFacebook ? tr("Continue") : tr("New Player"), signUp);
  button->labelFitH(.0421875_h);
  button->setLabelOffset({0, 2_u});
}
