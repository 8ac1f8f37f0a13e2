#include "PlayerActorPlatform.h"

#include <cmath>

#include "PlayerActor.h"
#include "core/Delegate.h"
#include "core/FPlayerStyle.h"
#include "core/UserSettings.h"
#include "game/skills/Api.h"
#include "social/profile/Api.h"
#include "ui/Make.h"

PlayerActorPlatform::PlayerActorPlatform() {
  const UserSettings* user = UserSettings::getInstance();
  const char* podium = delegate()->specialBundleActive ? "specialBundle/platform.png" : "page/modes/platform.png";
  namePlate = add<ButtonImageWithText>(podium, user->getUsername(), "forcetogrobold");
  namePlate->fitH(.154_h);
  namePlate->pressScale = .925f;
  namePlate->label->style(look(11_u, ink::gold, "forcetogrobold").within(.21_h));
  namePlate->setLabelShadowColor({20, 20, 20, 125});
  namePlate->setLabelOffset({0, -.016_h});
  namePlate->onTap([user](ButtonImage*) {
    if (!user->getUserID().empty()) showUserProfile(user->getUserID());
  });
  if (delegate()->offline) namePlate->disable();

  figureButton = addButton(this, {.at = {-.015_h, .275_h}, .width = .3_h, .height = .35_h}, "nothing.png", {});
  figureButton->pressScale = .9f;
  Node* holder = figureButton->holder->add<Node>({.at = {0, -.215_h}, .scale = .00375_h});
  figure = holder->add<PlayerActor>()->init(0, false);
  figure->setStyle(user->getStyle());
  const int sizeLevel = PlayerSkillManager::getInstance()->getSkillLevel(SkillType::scale);
  figure->setScale(std::pow(PlayerSkillManager::getScaleFactorForLevel(sizeLevel), .6f));  // the size skill shows less than in a match
}
