// Which page is next, and what goes with the old one.
#include <algorithm>
#include <array>

#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/Words.h"
#include "engine/Files.h"
#include "game/page/Api.h"
#include "net/SocketTCP.h"
#include "platform/Activity.h"
#include "scenes/home/Api.h"
#include "scenes/lobby/Api.h"
#include "scenes/title/Api.h"
#include "store/ads/Api.h"
#include "store/page/Api.h"
#include "ui/popups/Dialogs.h"

namespace {

struct PageEntry {
  const char* name;
  Ref<Node> (*create)();
};
// In the order of `pages`.
constexpr std::array<PageEntry, 7> table{{{"Intro", Intro::createScene},
                                          {"Splash", Splash::createScene},
                                          {"Register", Register::createScene},
                                          {"Modes", ModesScene::createScene},
                                          {"Menu", MenuScene::createScene},
                                          {"Game", Game::createScene},
                                          {"Store", Store::createScene}}};

const char* matchViewName(const MatchSetup& match) {
  if (match.teamLeagueMatch) return "Team League";
  if (match.specialRoomMatch) return "Special";
  if (match.cupMatch) return "Cup";
  return match.multiplayerMatch ? "Multiplayer" : "Season";
}

}  // namespace

void Delegate::page(const std::string& name, const std::map<std::string, std::string>& params, bool fade) {
  auto entry = std::ranges::find(table, name, &PageEntry::name);
  if (entry == table.end() || pageSwitching) return;
  if (isCutOff() && name != "Splash" && name != "Intro") return;  // the dialog would go with its page, unread
  if (name == "Store" && !featureOn("store")) return;
  keyboardMove = 0;
  keyboardOpen = keyboardClosing = justResumed = multiLoginShowing = false;
  pageSwitching = true;
  wayOut_.stop();

  AdManager::getInstance()->clearCallback();
  if (pageState == pages::Game) Game::DEACTIVATE();
  mainSocket->removeAllListenersExceptSystem();
  for (const auto& [userId, question] : std::exchange(matchRequestPopups, {}))
    tell(command::declineMatchRequest, {{"userid", userId}});  // its dialog goes with the page, and somebody waits for the answer
  Popup::onPageChanged();
  connectionErrorPopup = connectionLostPopup = nullptr;
  storeNeedsRefresh = false;
  previousPageState = pageState;
  mainSocket->defaultGroup = "Page/" + name;
  pageParams = params;

  pageState = int(entry - table.begin());
  if (pageState == pages::Modes || pageState == pages::Menu) lastGameMode = pageState == pages::Menu;
  if (pageState == pages::Game || pageState == pages::Store) GameManager::getInstance()->adCounter = 0;
  currentPageName = name;
  reportPageView();
  engine::showPage(entry->create(), fade ? .2f : 0);
}

void Delegate::leaveFor(const std::string& name, bool fade, float wait) {
  cancelLaunch();
  if (wait <= 0 && !pageSwitching) return page(name, fade);
  wayOut_.stop();
  wayOut_ = engine::after(app, wait, [this, name, fade] { leaveFor(name, fade); });
}

void Delegate::gotoCurrentGameModeScene(bool fade) { page(lastGameMode == 1 && !openNewFriends ? "Menu" : "Modes", fade); }

void Delegate::gotoTutorial() {
  mainSocket->killSocket();
  launchMatch({.tutorialMatch = true}, .2f);
}

void Delegate::reportPageView() {
  std::string name = currentPageName;
  if (pageState == pages::Game)
    name = matchViewName(matchOnPage());
  else if (pageState == pages::Menu)
    name = "Season Menu";
  else if (pageState == pages::Modes)
    name = "New Menu";
  Bridge::getInstance()->reportGAIPageView(name);
}

void Delegate::enableRetina() {
  engine::searchPaths({"", "texture", "audio", "particle"});
  engine::pictureScale(2);
  hd = true;
}

void Delegate::disableRetina() {
  engine::searchPaths({"", "texture-sd", "audio", "particle"});
  engine::pictureScale(1);
  hd = false;
}

void Delegate::showExitDialog() {
  confirm({.title = tr("Exit Game"), .message = tr("Do you want to exit the game?")}, [] { engine::quit(0); });
}

bool Delegate::hasNeedToConnectLobby() const {
  if (pageState == pages::Splash || pageState == pages::Register) return true;
  if (previousPageState == pages::Splash) return false;
  return !(pageState == pages::Menu && previousPageState == pages::Modes);
}
