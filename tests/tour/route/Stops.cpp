#include "tour/route/Stops.h"

#include "account/consent/Api.h"
#include "account/links/Api.h"
#include "account/links/PopupGameServices.h"
#include "account/login/Api.h"
#include "account/settings/Api.h"
#include "account/settings/PopupShaderTest.h"
#include "app/PopupNewVersion.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "game/items/PopupSelectItems.h"
#include "game/page/Api.h"
#include "game/page/Match.h"
#include "game/request/Api.h"
#include "game/request/MatchWish.h"
#include "game/result/PopupGameEnd.h"
#include "game/skills/Api.h"
#include "game/stadium/Api.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "platform/Activity.h"
#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/social/Api.h"
#include "progress/wheel/Api.h"
#include "rooms/cups/Api.h"
#include "rooms/hosted/Api.h"
#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "social/friends/PopupFriendsNew.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"
#include "social/profile/PopupSelectCountry.h"
#include "store/ads/Api.h"
#include "store/ads/PopupRemoveAds.h"
#include "store/ads/PopupVideoForExtraGold.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/campaigns/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/offers/BundleSchedule.h"
#include "store/offers/SaleSchedule.h"
#include "store/page/Api.h"
#include "store/page/PopupColorSelection.h"
#include "store/page/StoreTab.h"
#include "store/seasonal/Api.h"
#include "store/seasonal/PopupRamadanBundle.h"
#include "teams/screens/Api.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "teams/weekend/PopupTeamMatchesAwaiting.h"
#include "teams/weekend/PopupTeamMatchesHistory.h"
#include "tour/route/Tourist.h"
#include "ui/popups/Dialogs.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/PopupWebView.h"

namespace tour {
namespace {

Stop onward(Stop stop) {
  stop.goesOn = true;
  return stop;
}

Stop parking(Stop stop) {
  stop.parks = true;
  return stop;
}

template <class P>
Move opening(auto... args) {
  return [=] { openPopup<P>(args...); };
}

void tapMiddle(Tourist& t) {
  t.rest(1);
  t.tap(engine::frame() / 2);
}

void closeDialog() { PopupManager::getInstance()->closeLastPopup(); }

// ---- Before the home page

void startFirstTimeInEurope() {
  platform::activity().answer("getCountryCode", [](auto&) { return "DE"; });
  UserConsentManager::getInstance()->decided = false;
  delegate()->page("Intro", false);
}

Leg title() {
  return {
      "Title",
      {{"Server list", {"settings", "Change Server"}, "Stand-in"},
       onward({"Server address", {"IP:Port"}, "Server Address"}),
       onward({"Title", {"Connect"}, "Tap to play", 4}),
       onward({"Register", {"Tap to play", [](Tourist& t) { t.await("podium"); }, GameManager::loggedOut, "Tap to play"}, "New Player"}),
       onward({"Log in", {"Log In"}, "Sign In"}),
       onward({"Sign up", {closeDialog, "New Player"}, "Enter Your Username"}),
       onward({"Terms", {closeDialog, startFirstTimeInEurope}, "Terms of Service"}),
       onward({"Consent", {"Accept"}, "Consent Notice"})}};
}

// ---- The menus

Leg settings() {
  return {"Settings",
          {{"Settings", {"settings"}, "Change Server"},
           {"Frame rate", {"settings", "Performance Mode"}, "faster"},
           {"Promotion", {"settings", "Promotion"}, "Promotion Code"},
           {"Controls", {"settings", "Customize Buttons"}, "smiley"},
           {"Change name", {"settings", "Change Username"}, "Type your new username:"},
           {"Volume", {"settings", "Sound"}, "mute"},
           {"Account", {"settings", "My Account"}, "Username:"},
           onward({"Log out", {"Logout"}, "Type your password:"}),
           {"Change password", {"settings", "My Account", "Change Password"}, "Type your new password:"},
           {"Rating", {openRateGame}, "star5"},
           onward({"Rating, thanks", {"star5", "Submit"}, "Go to Play Store"}),
           {"Screenshot", {[] { shareScreenshot(); }}, "Share on Twitter"}}};
}

Leg notices() {
  return {"Notices",
          {{"Exit", {[] { delegate()->showExitDialog(); }}, "Do you want to exit the game?"},
           {"Loading", {[] { GameManager::getInstance()->showLoading(); }}, "loading"},
           {"Web page", {[] { openPopup<PopupWebView>("Terms of Service", "https://example.org/terms"); }}, "example.org"},
           {"New version", {opening<PopupNewVersion>("https://example.org/brisko")}, "A New Version Is Available"},
           {"Facebook", {[] { GameManager::showFacebookPopup(false); }}, "connect"},
           {"Game services", {opening<PopupGameServices>()}, "Achievements"},
           {"Shader test", {opening<PopupShaderTest>()}, "PopupShaderTest"},
           {"Country", {[] { openPopup<PopupSelectCountry>(true, [](const std::string&) {}); }}, "PopupSelectCountry"},
           {"Weak player", {openWeakCharPopup}, "Upgrade Now"},
           {"Event, reward", {[] { EventManager::getInstance()->showEventCompletedPopup("diamond", 50); }}, "getReward"},
           {"Free gold", {openFreeGold}, "Follow"}}};
}

void throwWheel(Tourist& t) {
  t.rest(1);
  const Vec2 hub{.5_w, .66_h};
  t.press(hub + engine::toward(90) * .3_h);
  for (int i = 1; i < 8; ++i) {
    t.step();
    t.drag(hub + engine::toward(90 + 6 * float(i)) * .3_h);
  }
  t.release();
}

Leg home() {
  return {"Home",
          {{"Home", {}, "podium", 4},
           {"Event", {"event"}, "campaign"},
           {"Missions", {"missions"}, "Daily Missions", 4},
           {"Skills", {"upgrade"}, "PopupPlayerSkills"},
           onward({"Skill, question", {"upgrade"}, "No"}),
           onward({"Skill, waiting", {"Yes"}, "skillAction"}),
           {"Wheel", {"wheelButton"}, "freeSpin"},
           parking(onward({"Wheel, prize", {"freeSpin", throwWheel}, "getReward"})),
           parking({"Special wheel", {[] { PopupFortuneWheel::showWheel(PopupFortuneWheel::Special); }}, "specialSpin"}),
           {"Bag", {"bag"}, "bagToOpen"},
           onward({"Bag, open", {"bagToOpen", "bagToOpen", "bagToOpen", "bagToOpen"}, "getReward"}),
           {"Bought bag", {[] { openSummerBag("kombin", 201); }, "bagToOpen", "bagToOpen"}, "getReward"}}};
}

Move profileOf(const char* name) {
  return [name](Tourist& t) { showUserProfile(t.server.player(name).idText()); };
}

Leg social() {
  return {
      "Social",
      {{"News", {[] { openNews(1); }}, "PopupNews"},  // Arabic has no button for it
       {"Friends", {"social", "friendsTab"}, "searchTab"},
       onward({"Friend requests", {"requestsTab"}, "searchTab"}),
       onward({"Friend search", {"searchTab"}, "search"}),
       onward({"Friends of Facebook", {[] { PopupFriendsNew::getActivePopup()->showTab(FriendsTab::facebook); }}, "Connect Your Facebook"}),
       {"Fan board", {"fans"}, "PopupTaraftarNew"},
       {"Own profile", {"play", "cardStats"}, "Last Matches"},
       onward({"Last matches", {"Last Matches"}, "PopupUserMatchesNew"}),
       {"Profile", {profileOf("bob")}, "Last Matches"},
       onward({"Leaderboard", {"Season Rank"}, "total players"}),
       {"Last season", {[] { openLeaderboard("last"); }}, "total players"},
       {"Champions", {"play", "Cups"}, "PopupChampions"}}};
}

void askBobForAMatch(Tourist& t) {
  t.server.as("bob");
  openMatchRequest(t.server.player("bob").idText());
}

void hearFromBob(Tourist& t) {
  t.server.as("bob").ask(command::requestMatch, {{"fid", t.server.player().idText()}, {"time", 90}, {"matches", 1}, {"goldValue", 0}});
}

void joinLockedRoom(Tourist& t) {
  const float y = t.findText("The password is 1234")->toScreen({}).y - 5_u;
  t.tap(Vec2{t.findText(tr("Join"))->toScreen({}).x, y});
}

Leg lobby() {
  return {"Lobby",
          {{"Lobby", {"play"}, "startMatch"},
           onward({"Rooms", {"startMatch"}, "info"}),
           onward({"Rooms, help", {"info"}, "Okay"}),
           {"Season's rewards", {"play", "Rewards"}, "campaign"},
           {"Special rooms", {"play", "specialRooms"}, "info"},
           {"Season's end",
            {[](Tourist& t) { UserSettings::getInstance()->setSeason(t.server.world.season - 1); }, "play"},
            "PopupSeasonEnd",
            5},
           {"Live matches", {"play", "liveBoard"}, "The password is 1234"},
           onward({"Room's password", {joinLockedRoom}, "This room has a password:"}),
           {"Match request", {askBobForAMatch}, "Request Match"},
           onward({"Waiting for a friend", {"Request Match"}, "Waiting For Player"}),
           {"Asked for a match", {hearFromBob}, "Match Request"}}};
}

Leg hostedRoom() {
  return {"Room",
          {{"Room settings", {"play", "liveBoard", "Create Room"}, "action"},
           onward({"Room settings, match", {"tab Match"}, "action"}),
           onward({"Room settings, ball", {"tab Ball"}, "action"}),
           onward({"Room settings, powers", {"tab Powers"}, "action"}),
           onward({"Room settings, rules", {"tab Rules"}, "action"}),
           onward({"Room settings, characters", {"tab Characters"}, "action"}),
           onward({"Own room", {"action"}, "Waiting for an opponent..."})}};
}

// ---- Things to buy

Leg store() {
  Leg leg{"Store", {{"Store", {"store"}, "row"}}};
  for (const TabInfo& tab : storeTabs)
    leg.stops.push_back(onward({sformat("Store, %s", tab.analytics), {sformat("tab %s", tab.analytics).c_str()}, "row"}));
  return leg;
}

Move saleOf(SaleType type) {
  return [type] {
    const double now = engine::epochSeconds() / 60 - 1;
    SaleSchedule{.spendingKnown = true, .defined = true, .showMinute = now, .packet = 5, .type = type, .length = 180}.store();
    checkShowOffers();
  };
}

Move bundleFor(SpendingLevel level) {
  return [level] {
    BundleOfferManager::getInstance()->clearData();
    BundleSchedule{.level = level, .created = engine::epochSeconds() - 5}.store();
    BundleOfferManager::getInstance()->checkShowOffer();
  };
}

void beginFeast() {
  delegate()->specialBundleActive = true;
  delegate()->specialBundleEndTime = engine::epochSeconds() + 5 * 86400;
  delegate()->page("Modes");
}

void offerGoldOnceMore() {
  RewardedVideoManager::getInstance()->setLastChanges(12500, 5, 3);
  openPopup<PopupVideoForExtraGold>(RewardedVideoManager::X2Gold, [](bool, bool, bool) {});
}

Leg money() {
  return {"Money",
          {{"Market", {"gold"}, "packet1"},
           onward({"Market, question", {"packet1"}, "No"}),
           {"Colours", {[] { openPopup<PopupColorSelection>([](int) {}); }}, "select"},
           {"Too little gold", {[] { openNotEnoughCurrency(Currency::gold, "", true); }}, "Buy Gold"},
           {"Too few diamonds", {[] { openNotEnoughCurrency(Currency::diamonds); }}, "close"},
           {"Video for gold", {opening<PopupVideoForGold>()}, "video"},
           {"Video for more gold", {offerGoldOnceMore}, "Yes"},
           {"No advertisements", {opening<PopupRemoveAds>()}, "Remove Ads"},
           {"Sponsor", {[] { openCampaign(true, "", CampaignMode::sponsor); }}, "campaign"}}};
}

Leg offers() {
  return {"Offers",
          {{"Surprise bag", {PopupSummerOffer::initialize, opening<PopupSummerOffer>()}, "Open Bag", 4},
           {"Flash sale", {saleOf(SaleType::flash)}, "packet"},
           {"Sale", {saleOf(SaleType::timed)}, "packet"},
           {"Starter pack", {bundleFor(SpendingLevel::newcomer)}, "Later", 3},
           {"Bundle", {bundleFor(SpendingLevel::large)}, "Later", 3},
           {"Home at the feast", {beginFeast}, "specialBundle"},
           onward({"Feast bundle", {"specialBundle"}, "character.png", 3}),
           {"Themed bundle", {opening<PopupRamadanBundle>()}, "gold.png", 3}}};
}

// ---- Matches

Match& runningMatch() {
  if (!Game::current()) throw Lost("There is no match.");
  return Game::current()->match();
}

void awaitKickOff(Tourist& t) {
  t.waitUntil([] { return Game::current() && runningMatch().context.matchStarted; }, "the kick-off");
}

Move cupResult(int level, int own, int others) {
  return [=] {
    ZebCupManager* cups = ZebCupManager::getInstance();
    cups->selectedCup = 0;
    cups->setCupLevel(level);
    cups->setCurrentCupLevel(level);
    cups->bookMatch(own, others);
    openCupGameEnd(1, own, others);
  };
}

Leg cups() {
  const auto drawObjective = [] { ZebCupManager::getInstance()->objective.composedText = tr("Don't allow any goals."); };
  return {.name = "Cups",
          .stops = {{"Home, offline", {}, "podium"},
                    onward({"Only online", {"team"}, "This mode is only available online."}),
                    {"Cups", {"offline"}, "Custom Match"},
                    onward({"Custom match", {"Custom Match"}, "action"}),
                    {"Ladder", {"offline", tapMiddle}, "player"},
                    onward({"Cup match, notice", {"step 1"}, "Start"}),
                    onward({"Cup match", {"Start", awaitKickOff}, "ball", .5f}),
                    onward({"Cup match, paused", {drawObjective, "settings"}, "exit"}),
                    {"Cup match, lost", {cupResult(3, 0, 2)}, "You Lost"},
                    {"Cup match, won", {cupResult(15, 3, 1)}, "Continue"},
                    onward({"Cup won", {"Continue"}, "Congratulations", 4})},
          .offline = true};
}

void wishForRobot(Tourist& t) {
  t.waitUntil([] { return delegate()->mainSocket->hasLatencyData(); }, "the latency");
  delegate()->forceFakePlayer = true;
}

void awaitPick(Tourist& t) {
  t.waitUntil([] { return Game::current() && runningMatch().stage.popupSelectItems->popup->isOpen(); }, "the pick");
}

void winAtOnce() {
  const bool left = runningMatch().context.mySide == 1;
  runningMatch().local.setScores(left ? 3 : 1, left ? 1 : 3);
  runningMatch().local.endMatch();
}

// Closes the popups that come before the result. They show what the win has earned, and differ from match to match.
void awaitResult(Tourist& t) {
  const auto& popups = PopupManager::getInstance()->openStack();
  t.waitUntil(
      [&] {
        if (t.find("home") && popups.back() == runningMatch().stage.popupGameEnd->popup) return true;
        if (!popups.empty() && popups.back() != runningMatch().stage.popupGameEnd->popup && !t.find("loading")) popups.back()->close();
        return false;
      },
      "the result");
}

Leg onlineMatch() {
  return {"Match",
          {{"Search", {wishForRobot, "play", "startMatch", tapMiddle, "Yes"}, "Finding An Opponent", 1},
           onward({"Pick", {awaitPick}, "freeze", 1}),
           onward({"Match", {"freeze", "clone", "Continue", awaitKickOff}, "ball", .5f}),
           onward({"Powers", {"powers"}, "powers", .5f}),
           onward({"Emotes", {"emotes"}, "write", .5f}),
           onward({"Result", {winAtOnce, awaitResult}, "home", 6}),
           {"Tutorial", {[] { delegate()->gotoTutorial(); }}, "Start"},
           onward({"Tutorial, first task", {"Start"}, "Move to shown place"}),
           onward({"Tutorial's end", {openTutorialEnd}, "Training Completed!"})}};
}

// ---- Teams

void showTeamHistory() {
  openPopup<PopupTeamMatchesHistory>()->list->addItems(
      {{{1, {"1", "ada", "3"}, {"2", "bob", "1"}}, {2, {"3", "cem", "2"}, {"4", "dora", "2"}}}});
}

void showDailyReport(Tourist& t) {
  std::vector<UserDayInfo> rows;
  for (const standin::Player* player : t.server.world.residents())
    if (player->team.id == t.server.player().team.id)
      rows.push_back({player->name, player->idText(), player->wins, player->losses, player->wins + player->losses, player->average});
  openDailyReport(rows);
}

void makeRich() {
  UserSettings::getInstance()->setSupporters(500);
  UserSettings::getInstance()->setDiamond(500);
}

void touchInvitation(Tourist& t) { t.touch(trimmed(tr("%s invited you", ""))); }

Leg withoutTeam() {
  return {.name = "NoTeam",
          .stops = {{"Team, entry", {"team"}, "Create Team"},
                    onward({"Team suggestions", {"Join"}, "Team Suggestions For You"}),
                    onward({"Team sheet", {touchInvitation}, "rank"}),
                    {"Team leaderboard", {"team", "Leaderboard"}, "Search Team"},
                    parking({"Founding", {"team", [](Tourist& t) { t.await("Create Team"); }, makeRich, "Create Team"}, "Select Logo"}),
                    onward({"Logos", {"Select Logo"}, "logo 9"})},
          .player = "bob"};
}

Leg team() {
  const Move wall = [](Tourist& t) {
    t.touch("team");
    t.await("send");
  };
  // Does what the home page does, but opens the wall only after 10 s, so that its backdrop can be looked at. Something must replace the
  // backdrop, because it has no exit of its own.
  auto backdropOfWall = [] {
    openDeepLinkWall();
    const Popup* backdrop = PopupManager::getInstance()->openStack().back();
    engine::after(backdrop->wholeLife, 10, [] { TeamManager::getInstance()->openTeamPopup(false); });
  };
  return {"Team",
          {{"Wall", {wall}, "send"},
           onward({"Smileys", {"smileys"}, "PopupSelectSmiley"}),
           {"Members", {wall, "bannerTitle"}, "manage"},
           {"Join requests", {wall, "joinRequests"}, "accept"},
           {"Team settings", {wall, "teamSettings"}, "logo"},
           {"Invitation", {wall, "invitation"}, "Request Match"},
           {"Team bags", {wall, "teamBags"}, "Team Bags"},
           onward({"Team bag", {"Silver Bag"}, "Possible Rewards"}),
           {"Waiting for the weekend", {wall, "teamMatches"}, "Last Week's Top 5"},
           {"Daily report", {showDailyReport}, "Daily Report"},
           {"Way back to the wall", {backdropOfWall}, "PopupFakeTeamWall"},
           {"Team matches, poster", {opening<PopupTeamMatches>()}, "PopupTeamMatches"}}};
}

Leg weekend() {
  const Move matches = [](Tourist& t) {
    t.touch("team");
    t.await("send");
    t.touch("teamMatches");
  };
  return {.name = "Weekend",
          .stops = {{"Team matches", {matches}, "Play Match"},
                    onward({"Team matches, question", {"Play Match"}, "No"}),
                    {"Team rewards", {matches, "rewards"}, "Ranking Rewards"},
                    {"Team chest", {matches, "chest"}, "Total Reward"},
                    {"Team ranking", {matches, "ownRank"}, "Team Leaderboard"},
                    {"Team report", {matches, "report"}, "Team Match Report"},
                    {"Team history", {showTeamHistory}, "dora"}},
          .weekend = true};
}

}  // namespace

const std::vector<Leg>& legs() {
  static const std::vector<Leg> all{title(), settings(), notices(), home(),        social(),      lobby(), hostedRoom(), store(),
                                    money(), offers(),   cups(),    onlineMatch(), withoutTeam(), team(),  weekend()};
  return all;
}

}  // namespace tour
