#include "Api.h"
#include "HomePage.h"
#include "StoreSign.h"
#include "core/Delegate.h"

Ref<Node> ModesScene::createScene() { return engine::make<HomePage>(); }

void ModesScene::addNewItemBadgeToStore() {
  if (HomePage* page = HomePage::running()) page->storeSign().addNewItemBadge();
}

void ModesScene::updateBadges(bool force) {
  if (delegate()->offline) return;
  if (HomePage* page = HomePage::running())
    page->badges().updateFriendsAndNews(force);
  else if (force)
    HomeBadges::askAtNextVisit();
}

void ModesScene::updateMissionsBadge() {
  if (HomePage* page = HomePage::running()) page->badges().updateMissionsBadge();
}

void ModesScene::updateSkillBadge() {
  if (HomePage* page = HomePage::running()) page->badges().updateSkillBadge();
}

void ModesScene::hideTeamBadge() {
  if (HomePage* page = HomePage::running()) page->badges().hideTeamBadge();
}

void ModesScene::updateTimers() {
  if (HomePage* page = HomePage::running()) page->updateTimers();
}
