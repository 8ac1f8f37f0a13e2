#include "Errand.h"
#include "Kept.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "progress/missions/Api.h"
#include "store/offers/Api.h"
#include "teams/screens/Api.h"
#include "teams/wall/Api.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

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
  if (!noticeWaits_) return;
  engine::after(engine::page()->alive, .5f, [this] {
    if (!std::exchange(noticeWaits_, false)) return;  // an earlier call has shown it
    storeTeamStatus(hasTeam());
    if (hasTeam())
      showAcceptedNotice(team_.name);
    else
      showKickedNotice();
  });
}

void TeamManager::openTeamPopup(bool openMatches) {
  if (!delegate()->featureOn("team")) return closeDeepLinkWall();
  teamScreenOpened = true;
  fetchTeamData(true, [this, openMatches, errand = Errand(behindOverlay(engine::page()->alive))] {
    if (!errand.end()) return;
    closeDeepLinkWall();
    if (hasTeam())
      openWall(openMatches);
    else if (fetchFailed())
      refused({}, tr("Team"));
    else
      openTeamEntry()->onWillClose([](PopupBase*) { showSaleOrAdvertise(); });
  });
}

void TeamManager::openWall(bool openMatches) {
  PopupBase* wall = openTeamWall(openMatches);
  if (!wall) return;
  wall->onWillClose([](PopupBase*) { showSaleOrAdvertise(); });
  wall->onClose([](PopupBase*) {
    if (DailyMissionManager::getInstance()->isNewMissionAchived()) openMissions();
  });
}

void TeamManager::showTeamInfo(int teamId, const std::string& highlightUserId) {
  auto show = [highlightUserId](const TeamWithMembers& team) { openTeamSheet(team, highlightUserId); };
  getTeamDetail(behindOverlay(engine::page()->alive), teamId, engine::guard(PopupManager::getInstance()->wanted, show));
}
