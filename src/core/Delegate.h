#pragma once

#include <array>
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "MatchSetup.h"
#include "engine/Action.h"
#include "engine/Clock.h"
#include "engine/Life.h"
#include "engine/Node.h"

class ButtonImage;
class DialogSimpleAlert;
class PopupConfirm;
class SocketTCP;

// Page numbers, as `Delegate::pageState` holds them.
namespace pages {
enum { Intro, Splash, Register, Modes, Menu, Game, Store };
}

// What a server may configure. The defaults apply until it does, and again with another server.
struct RemoteConfig {
  std::map<std::string, bool, std::less<>> features, roomTabs;  // asked through `featureOn`, `roomTabOn`
  std::map<std::string, int, std::less<>> numbers = defaultNumbers();
  bool randomMatchmaking = true;  // on: no fan boards, and the search shows neither fan range nor "Expand Search"
  bool botMessages = true;
  bool showBundleOffer = true;
  std::array<int, 4> robotSkillLevels{1, 1, 1, 1};  // move, jump, kick, scale
  int superPowerSlots = 3;
  bool extraPowerDisabled = false;
  std::string menuSky = "auto", matchSky = "auto", matchBanner = "default";
  int menuGrass = 0;
  int matchGrass = 0;
  bool cupTheme = false;
  std::string roomInfoStartMatch, roomInfoSpecialRooms;
  bool teamDisabled = false;
  bool teamMatchDisabled = false;
  bool nativeAdsDisabled = false;
  bool hideLast5Matches = false;
  bool hideDailyMissions = false;
  bool hideDailyMissionNotification = false;
  bool hideFreeGold = false;
  bool disableVideoForDoubleGold = false;
  bool configReceived = false;

 protected:
  static std::map<std::string, int, std::less<>> defaultNumbers();
};

// The controller: what is shared by all screens while the program runs. Main thread only, but for the atomic fields,
// which the connections' threads read.
class Delegate : public RemoteConfig {
 public:
  static Delegate* getInstance();
  static bool isInitialized();

  // ---- Connections
  std::unique_ptr<SocketTCP> mainSocket;  // the lobby, with latency probes
  SocketTCP* matchSocket = nullptr;       // of the current match: `ownMatchSocket`, or `mainSocket` on the same host
  std::unique_ptr<SocketTCP> ownMatchSocket;
  std::unique_ptr<SocketTCP> retiredMatchSocket;                         // the previous match's, deleted by the next match page
  std::string lobbyInstanceId = "5c1f6a4e-2f0b-4c7d-9a63-0e8b7d21f954";  // "iid" of the lobby's join
  std::string matchInstanceId = "b7e3d018-94c5-4f2a-8d16-63a9f05c2e7b";  // "id" of a match's join and of the search

  // ---- Pages and application
  std::atomic<int> pageState = pages::Intro;
  int previousPageState = -1;
  int lastGameMode = 0;                    // where the player was last: 0 on Modes, 1 on Menu
  engine::Weak<engine::Node> currentPage;  // the running page's root layer
  std::string currentPageName;
  std::map<std::string, std::string> pageParams;
  bool pageSwitching = false;
  std::atomic<bool> inBackground = false;
  bool justResumed = false;  // came back from the background since the last page switch
  bool hdCapable = false;    // the screen allows large pictures
  bool hd = false;           // the game uses them
  bool keyboardOpen = false;
  bool keyboardClosing = false;
  engine::ActionId keyboardMove = 0;  // moves the page up for the keyboard, or down again
  engine::Weak<DialogSimpleAlert> connectionErrorPopup, connectionLostPopup;
  bool multiLoginShowing = false;
  engine::Weak<ButtonImage> specialBundleButton;  // the home page's
  bool openNewFriends = false;                    // the next home page opens the friends popup

  // ---- Account and run time
  std::atomic<bool> offline = false;
  bool justLoggedIn = false;        // the next Splash skips its intro and logs in at once
  bool specialBundleActive = true;  // the feast theme runs
  double specialBundleEndTime = 0;
  bool specialBundleOwned = false;
  bool storeNeedsRefresh = false;  // the store page redraws its balances
  bool forceFakePlayer = false;    // the next search gives a robot
  bool debugBall = false;
  bool debugHead = false;
  bool sponsorEvent = false, restoreOption = false;     // no server sets them yet
  std::string facebookId, facebookName, facebookToken;  // for the coming sign-up
  std::string platformName = "ANDROID";                 // sent as "device"
  int latencySum = 0;
  int latencyCount = 0;
  std::map<std::string, engine::Weak<PopupConfirm>> matchRequestPopups;  // by user id
  std::string pendingMatchRequestUser;                                   // whose request to accept without asking
  bool matchRequestAccepted = false;                                     // the last dialog was answered yes
  bool teamWallRequest = false;  // the player's latest request went to the team's wall, not to a friend

  MatchSetup match;  // of the match page, which takes it over from `launchMatch`

  // app/RemoteConfig.cpp
  void fetchConfigFromServer();
  bool featureOn(std::string_view name) const;
  bool roomTabOn(std::string_view name) const;
  std::string roomInfoText(const std::string& serverText, const std::string& fallback) const;
  int number(std::string_view name) const;  // 0 where there is none

  // app/Pages.cpp
  void page(const std::string& name, const std::map<std::string, std::string>& params, bool fade);
  void page(const std::string& name, bool fade = false) { page(name, {}, fade); }
  // Leaves for another page: cancels a launch, waits for a page change that is under way, and lets no other begin meanwhile.
  void leaveFor(const std::string& name, bool fade = false, float wait = 0);
  void gotoCurrentGameModeScene(bool fade);
  void gotoTutorial();
  void reportPageView();
  void enableRetina();
  void disableRetina();
  void showExitDialog();
  bool hasNeedToConnectLobby() const;
  engine::Node* getCurrentPage() const { return currentPage.get(); }
  void setCurrentPage(engine::Node* layer) { currentPage = layer; }
  bool isHD() const { return hd; }

  // app/MatchRequests.cpp
  void onReceiveMatchRequest(const Json& request, bool fromNotification, bool autoAccept);
  void acceptMatchRequest(const std::string& userId, std::function<void(bool decided)> done);  // on the team's wall; a failure is told
  void cancelMatchRequest();
  void checkAutoAcceptMatchRequest();
  void onPlayWithFriendStartReceived(const Json& agreed);

  // app/ConnectionDialogs.cpp
  bool hasActiveLostConnectionPopup() const;
  void giveUpLine();      // for a line that is up but silent: says that it is lost, and leads to the title
  bool isCutOff() const;  // a dialog says that the line is gone, or the game is on its way to the title
  void tellOfMatchLine(const std::string& title, const std::string& message);  // says nothing once the lobby's line is gone, too
  void multiLogin(bool fromSplash);

  // app/Delegate.cpp
  int entryBalance() const;  // the player's balance in the currency that `match` costs
  void newGlobalLantency(int ms);
  void resetGlobalLatency() { latencySum = latencyCount = 0; }
  bool hasLatencyData() const { return latencyCount > 5; }
  float getGlobalLatency() const { return float(latencySum) / float(latencyCount); }

  void keyboardOpened(float v);
  void keyboardDismissed();

 private:
  Delegate();
  ~Delegate() = default;  // lives as long as the process
  void start();
  void listenToConnection();
  void listenToMatchRequests();
  engine::Timer wayOut_;  // of `leaveFor`
  void movePage(float y, std::function<void()> done = {});
};

inline Delegate* delegate() { return Delegate::getInstance(); }
