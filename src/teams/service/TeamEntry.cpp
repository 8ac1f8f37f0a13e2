#include "Errand.h"
#include "Kept.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "progress/Api.h"
#include "scenes/Api.h"
#include "store/Api.h"
#include "teams/screens/Api.h"
#include "teams/wall/Api.h"
#include "ui/DialogSimpleAlert.h"

namespace {

void showSaleOrAdvertise() {
  if (!OfferManager::getInstance()->checkShowOffer()) GameManager::getInstance()->checkShowAdvertisement();
}

void showKickedNotice() {
  const std::string name = kept::lastTeamName();
  kept::lastTeamName() = "";
  DialogSimpleAlert::show(name.empty() ? tr("Info") : name, tr("You were kicked from the team."));
}

void showAcceptedNotice(const std::string& teamName) {
  auto* notice = DialogSimpleAlert::show(tr("Congratulations"), tr("Your join request for %s is accepted!", teamName), [] {
    closeTeamEntry();
    closeTeamWall();
    TeamManager::getInstance()->openTeamPopup(false);
  });
  notice->setButtonTitle(tr("Go To Team"));
}

}  // namespace

void TeamManager::checkShowWarning() {
  if (std::exchange(pendingKickedNotice_, false))
    engine::after(engine::page()->alive, .5f, showKickedNotice);
  else if (!teamScreenOpened && std::exchange(pendingAcceptedNotice_, false))
    engine::after(engine::page()->alive, .5f, [name = team_.name] { showAcceptedNotice(name); });
}

void TeamManager::openTeamPopup(bool openMatches) {
  if (!delegate()->featureOn("team")) return closeDeepLinkWall();
  teamScreenOpened = true;
  fetchTeamData(true, [this, openMatches, errand = Errand(behindOverlay(engine::page()->alive))] {
    if (!errand.end()) return;
    closeDeepLinkWall();
    if (hasTeam())
      openWall(openMatches);
    else
      openEntryScreen();
  });
}

void TeamManager::openWall(bool openMatches) {
  PopupBase* wall = openTeamWall(openMatches);
  if (!wall) return;
  wall->onWillClose([this](PopupBase*) {
    showSaleOrAdvertise();
    if (unreadChatCount_ > 0 || requestsSeen) clearBadge();
    unreadChatCount_ = 0;
    requestsSeen = false;
  });
  wall->onClose([](PopupBase*) {
    if (DailyMissionManager::getInstance()->isNewMissionAchived()) openMissions();
  });
}

void TeamManager::openEntryScreen() {
  openTeamEntry()->onWillClose([this](PopupBase*) {
    showSaleOrAdvertise();
    if (!invitesSeen || inviteCount_ <= 0) return;
    clearInvitations();
    invitesSeen = false;
  });
}

void TeamManager::clearInvitations() {
  clearBadge();
  invitesSeen = true;
  inviteCount_ = 0;
}

void TeamManager::clearBadge() {
  cachedBadgeCount_ = 0;
  if (delegate()->pageState == pages::Modes) ModesScene::hideTeamBadge();
}

void TeamManager::showTeamInfo(int teamId, const std::string& highlightUserId) {
  getTeamDetail(behindOverlay(engine::page()->alive), teamId,
                [highlightUserId](const TeamWithMembers& team) { openTeamSheet(team, highlightUserId); });
}
