#include "HomeActions.h"

#include "Api.h"
#include "HomeBadges.h"
#include "HomePage.h"
#include "core/Bridge.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "game/skills/Api.h"
#include "net/SocketTCP.h"
#include "progress/events/Api.h"
#include "rooms/cups/Api.h"
#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "ui/popups/PopupBase.h"

namespace {

void returnToTeam(bool openMatches) {
  if (!ledToTeam()) return;  // no teams offline, or while they are switched off
  openDeepLinkWall();
  engine::after(engine::page()->alive, 1, [openMatches, overlay = Busy()]() mutable {
    overlay.end();
    delegate()->mainSocket->connectToLobbyForce({});
    TeamManager::getInstance()->openTeamPopup(openMatches);
  });
}

}  // namespace

void reportHomeTap(const char* action) { Bridge::getInstance()->reportGAIEvent("Menu", action, ""); }

void enterStore() {
  delegate()->page("Store", true);
  reportHomeTap("Store");
}

void showFanBoard() {
  openFanBoard();
  reportHomeTap("Fans Button");
}

void ModesScene::openZebCup() {
  if (!HomePage::running() || !delegate()->offline) return;
  reportHomeTap("Offline Tab");
  openCups(HubPage::offerOrAdvertise);
}

void ModesScene::openNewFriendsWindow() {
  HomePage* page = HomePage::running();
  PopupBase* friends = page ? FriendManager::openFriendPopup(page->badges().leadsToRequests()) : nullptr;
  if (!friends) return;
  friends->onWillClose([](PopupBase*) { HubPage::offerOrAdvertise(); });
  friends->onClose([](PopupBase*) { updateBadges(true); });
  reportHomeTap("Friendly Tab");
}

void followDeepLink() {
  if (HubPage::hasParam("openTeam"))
    returnToTeam(false);
  else if (HubPage::hasParam("openTeamMatch"))
    returnToTeam(true);
  else if (HubPage::hasParam("openPlayCup"))
    ModesScene::openZebCup();
  else if (HubPage::hasParam("openUpgradePopup"))
    PlayerSkillManager::getInstance()->openSkillPage();
}

bool ledToTeam() {
  if (delegate()->offline || !delegate()->featureOn("team")) return false;
  return HubPage::hasParam("openTeam") || HubPage::hasParam("openTeamMatch");
}

void greetPlayer() {
  if (ledToTeam() || HubPage::hasParam("openPlayCup"))
    EventManager::getInstance()->checkIfCompletedEvent(EventManager::PlayMatch);
  else
    GameManager::getInstance()->checkShowPopups();
}
