// Two players on one device.
#include <gmock/gmock.h>

#include <set>

#include "Sight.h"
#include "account/AccountPlay.h"
#include "account/links/Api.h"
#include "core/Commands.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "core/Stored.h"
#include "game/skills/Api.h"
#include "net/Session.h"
#include "net/servers/ServerManager.h"
#include "progress/missions/Api.h"
#include "progress/wheel/Api.h"
#include "rooms/hosted/Api.h"
#include "rooms/seasons/Api.h"
#include "social/friends/Api.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/page/Api.h"
#include "teams/service/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

struct MainScreen {
  const char* name;
  const char* page;
  Fn open{};
};
const MainScreen mainScreens[] = {
    {"home", "Modes"},
    {"friends", "Modes", [] { FriendManager::openFriendPopup(); }},
    {"requests", "Modes", [] { FriendManager::openFriendPopup(true); }},
    {"missions", "Modes", [] { openMissions(); }},
    {"skills", "Modes", [] { PlayerSkillManager::getInstance()->openSkillPage(); }},
    {"wheel", "Modes", [] { PopupFortuneWheel::showWheel(PopupFortuneWheel::Free); }},
    {"team", "Modes", [] { TeamManager::getInstance()->openTeamPopup(); }},
    {"lobby", "Menu"},
    {"rooms", "Menu", [] { openSeasonRooms(); }},
    {"store", "Store"},
};

struct Town {
  Town() { server.world.seed(); }
  FakeServer server;
};

struct NextPlayer : Town, testing::Test {
  using Traces = std::set<std::string>;

  // Logs the next player in. Returns all that he is shown and all that is sent for him.
  Traces visit(const std::string& name, bool serverTellsAll) {
    logOut();
    Stored<std::string>("menuLastOnlineCount").erase();  // counts everybody online, so the device may keep it
    Traces traces;
    server.meddler = [&](int command, const auto& honest) {
      if (command != command::login) traces.insert(sformat("sent %i %s", command, server.latest(command).dump()));
      if (serverTellsAll || command == command::login || command == command::configuration || command == Session::JoinLobby)
        return honest();
      if (command != command::profile) return standin::refusal("Not now");
      return standin::ok({{"user", Body{{"id", server.player(name).idText()}, {"username", name}}}});
    };
    logIn(name);
    for (const MainScreen& screen : mainScreens) look(screen, traces);
    traces.merge(belongings());
    server.meddler = {};
    return traces;
  }

  void logOut() {
    t.open("Modes");
    GameManager::loggedOut();
    EXPECT_TRUE(t.arrivesOn(pages::Splash));
    t.open("Register");
  }

  // Logs in. Time passes in coarse steps, because the start-up waits long for refused requests.
  void logIn(const std::string& name) {
    ServerManager::getInstance()->serverChosen = true;
    GameManager::keepLogin(name, "rope-and-ladder", GameManager::Password::Typed, GameManager::loggedInManually);
    awaitBriskly([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; });
  }

  void look(const MainScreen& screen, Traces& traces) {
    t.open(screen.page);
    settle();
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
    engine::fire(screen.open);
    settle();
    for (const std::string& text : sight::texts(engine::page())) traces.insert(sformat("%s shows %s", screen.name, text));
  }

  void settle() {
    t.step(10, coarseFrame);
    awaitBriskly([&] { return !t.find("loading"); });
  }

  void awaitBriskly(const std::function<bool()>& there) {
    EXPECT_TRUE(t.until([&] {
      t.step(1, coarseFrame);
      return there();
    }));
  }

  // Belongings that are shown as pictures, or only in a match.
  static Traces belongings() {
    const UserSettings& user = *UserSettings::getInstance();
    return {sformat("wears %i %i %i", user.getHead(), user.getSapka(), user.getKombin()),
            sformat("owns the outfit: %i", int(PurchaseManager::getInstance()->hasCombine(outfit))),
            sformat("gold doubled: %i", int(SpecialProductManager::getInstance()->getX2TimeLeft(Booster::doubleGold) > 0))};
  }

  static constexpr float coarseFrame = .1f;
  static constexpr int outfit = 201;
  AccountPlay t{nullptr, {.pictures = false}};
};

}  // namespace

TEST_F(NextPlayer, FindsNothingOfTheLastOne) {
  standin::Player& ada = server.player("ada");
  ada.outfit["kombinid"] = outfit;
  ada.timed["x2_gold"] = server.world.now() + 3600;

  // The server tells bob next to nothing, so that anything which the device has kept of ada would show.
  const Traces before = visit("bob", false);
  const Traces hers = visit("ada", true);
  const Traces after = visit("bob", false);

  EXPECT_THAT(hers, testing::IsSupersetOf({"home shows 48.000", "team shows Big Heads", "gold doubled: 1", "owns the outfit: 1"}));
  for (const Traces& his : {before, after}) EXPECT_THAT(his, testing::Contains("owns the outfit: 0"));
  Traces left;
  std::ranges::set_difference(after, before, std::inserter(left, left.end()));
  EXPECT_THAT(left, testing::IsEmpty());
}

// A new stored setting fails here, unless it belongs to the account. Add it to the list only if it is the device's.
TEST_F(NextPlayer, FindsOnlyTheSettingsOfTheDevice) {
  visit("ada", true);
  GameServicesManager::getInstance()->onMatchWon(1, 0);
  PlayerSkillManager::getInstance()->processRobotMatchResult(1);
  robotWinsInARow() = 1;
  UserSettings::getInstance()->setSpecialBundleNextShowTime();
  PurchaseManager::getInstance()->videoWatchedForItem("head", 3);
  logOut();

  std::set<std::string> left;
  for (const std::string& key : engine::store().keys("")) {
    const bool ofTheNextOne = key.starts_with("of the account: ") || engine::store().has("of the account: " + key);
    if (!ofTheNextOne && !key.starts_with("item_viewed_")) left.insert(key);
  }
  EXPECT_THAT(
      left, testing::UnorderedElementsAre("NATIVE_DISABLED", "QXAssetManager_CACHE150x", "config/mute", "config/muteMusic", "consentState",
                                          "dataWasFetchedBefore", "firstshownmenu", "menuLastOnlineCount", "settings/user/country",
                                          "specialThemeActive", "startedPlayingDate", "startedPlayingDateKnown",
                                          encryptString("currentCountry"), encryptString("defeatRobotsBeforeOnline")));
}
