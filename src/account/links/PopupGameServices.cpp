#include "PopupGameServices.h"

#include "GameServicesManager.h"
#include "ui/Make.h"

void PopupGameServices::build() {
  content()->scale(getSceneScale() * 1.2f);
  content()->add<Sprite>({.z = -1, .height = 223.5_u}, "popup/gameservices/bg.png");
  addButton(content(), {.at = {146.25_u, 105_u}, .height = 47_u}, "button/close.png", [this] { close(); });
  addEntry(45_u, "popup/gameservices/btn1.png", tr("Leaderboard"), [] { GameServicesManager::getInstance()->showLeaderboardTaraftar(); });
  addEntry(-45_u, "popup/gameservices/btn2.png", tr("Achievements"), [] { GameServicesManager::getInstance()->showAchievements(); });
}

void PopupGameServices::addEntry(float y, const char* picture, std::string words, Fn tap) {
  auto* button = addButton(content(), {.at = {0, y}, .height = 60_u}, picture, std::move(words), std::move(tap));
  button->labelFitH(15_u);
  button->label->maxWidth(.35_h);
  button->setLabelOffset({-16_u, 2.5_u});
}
