#include "Api.h"
#include "core/PlainPage.h"

Ref<Node> ModesScene::createScene() { return engine::make<PlainPage>("Modes"); }
void ModesScene::addNewItemBadgeToStore() {}
void ModesScene::updateBadges(bool) {}
void ModesScene::updateSkillBadge() {}
void ModesScene::hideTeamBadge() {}
void ModesScene::updateTimers() {}

Ref<Node> MenuScene::createScene() { return engine::make<PlainPage>("Menu"); }
void MenuScene::openRooms() {}
void MenuScene::openSpecialRooms() {}
void ModesScene::updateMissionsBadge() {}
void ModesScene::openZebCup() {}
void ModesScene::openNewFriendsWindow() {}
