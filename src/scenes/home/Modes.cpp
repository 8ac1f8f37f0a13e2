#include "Modes.h"

#include <algorithm>

#include "Api.h"
#include "HomeActions.h"
#include "account/login/Api.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "game/skills/Api.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "progress/missions/Api.h"
#include "store/seasonal/Api.h"
#include "teams/service/Api.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

bool needsServer(Mode mode) { return mode != Mode::play && mode != Mode::offline && mode != Mode::upgrade; }

ModeEntry::State stateOf(Mode mode) {
  const Delegate& d = *delegate();
  if (d.offline) return needsServer(mode) ? ModeEntry::onlineOnly : ModeEntry::usable;
  const bool off = (mode == Mode::upgrade && !d.featureOn("skills")) || (mode == Mode::team && !d.featureOn("team")) ||
                   (mode == Mode::missions && d.hideDailyMissions);
  return off ? ModeEntry::switchedOff : ModeEntry::usable;
}

void enterLobby() {
  reportHomeTap("Season Tab");
  delegate()->page("Menu", true);
}

void goOffline() {
  if (delegate()->pageSwitching || mustKeepSession()) return;
  delegate()->mainSocket->killSocket();
  ServerManager::getInstance()->offlineRequested = true;
  delegate()->page("Splash", true);
}

}  // namespace

std::vector<ModeEntry> listModes() {
  const bool offline = delegate()->offline;
  std::vector<ModeEntry> modes;
  const auto offer = [&](Mode mode) { modes.push_back({mode, stateOf(mode)}); };
  if (PopupSpecialBundle::setPriceDataForUser()) offer(Mode::specialBundle);
  if (offline) offer(Mode::offline);
  offer(Mode::play);
  offer(Mode::upgrade);
  offer(Mode::team);
  offer(Mode::missions);
  if (!offline) offer(Mode::offline);
  if (delegate()->featureOn("social")) offer(Mode::social);
  std::stable_partition(modes.begin(), modes.end(), [](ModeEntry entry) { return entry.state == ModeEntry::usable; });
  return modes;
}

void openMode(Mode mode) {
  const bool offline = delegate()->offline;
  if (offline && needsServer(mode)) {
    DialogSimpleAlert::show(tr("No Internet Connection"), tr("This mode is only available online."));
    return;
  }
  switch (mode) {
    case Mode::play:
      return offline ? ServerManager::getInstance()->backToServerList() : enterLobby();
    case Mode::offline:
      return offline ? ModesScene::openZebCup() : goOffline();
    case Mode::upgrade:
      return PlayerSkillManager::getInstance()->openSkillPage();
    case Mode::team:
      TeamManager::getInstance()->openTeamPopup(false);
      return reportHomeTap("Team Tab");
    case Mode::missions:
      reportHomeTap("Missions Tab");
      return openMissions([] { GameManager::getInstance()->checkShowAdvertisement(); });
    case Mode::social:
      return ModesScene::openNewFriendsWindow();
    case Mode::specialBundle:
      if (PopupSpecialBundle::setPriceDataForUser()) openPopup<PopupSpecialBundle>();
  }
}
