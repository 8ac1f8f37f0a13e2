#include "GameServicesManager.h"

#include <span>

#include "Commands.h"
#include "account/consent/Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "net/SocketTCP.h"

namespace {

Stored<std::string> storedId() { return Stored<std::string>("gameServicesID", "", Key::Scrambled); }
Stored<std::string> storedName() { return Stored<std::string>("gameServicesNAME", "", Key::Scrambled); }
Stored<std::string> reportedId() { return Stored<std::string>(Of::Account, "reportedGameServicesID", "", Key::Scrambled); }
Stored<int> winSeries() { return Stored<int>(Of::Account, "winseries"); }
Stored<int> cleanSheets() { return Stored<int>(Of::Account, "nogoalsgivenseries"); }

// Each ladder has its highest rung first.
struct Rung {
  int from;
  const char* achievement;
};
constexpr Rung totalWinLadder[] = {{1000, "LEGEND_PLAYER"}, {500, "STAR_PLAYER"}, {100, "PROFESSIONAL_PLAYER"}, {10, "AMATEUR_PLAYER"}};
constexpr Rung winSeriesLadder[] = {{50, "WIN_SERIES_50"}, {25, "WIN_SERIES_25"}, {10, "WIN_SERIES_10"}, {5, "WIN_SERIES_5"}};
constexpr Rung cleanSheetLadder[] = {{10, "CLEAN_SHEETS_10"}, {5, "CLEAN_SHEETS_5"}, {3, "CLEAN_SHEETS_3"}};
constexpr Rung fanLadder[] = {{5000, "FANS_5000"}, {1000, "FANS_1000"}, {500, "FANS_500"}, {250, "FANS_250"}, {100, "FANS_100"}};

void reportHighest(std::span<const Rung> ladder, int reached) {
  for (const Rung& rung : ladder)
    if (reached >= rung.from) return Bridge::getInstance()->reportAchievement(rung.achievement);
}

}  // namespace

GameServicesManager* GameServicesManager::getInstance() {
  static auto* instance = new GameServicesManager;
  return instance;
}

void GameServicesManager::init() {
  gameServicesId = UserConsentManager::getInstance()->didUserGrantPermission() ? storedId().get() : "";
  gameServicesName = storedName();
}

// ---- Signing in

void GameServicesManager::loginToGameServices(Fn done) {
  loginCallback = std::move(done);
  Bridge::getInstance()->loginToGameServices();
}

void GameServicesManager::checkLoginGameServicesFromMenu() {
  Stored<bool> firstVisit("firstshownmenu", true);
  if (!firstVisit) return;
  firstVisit = false;
  GameManager::loginWithGameServices(true);
}

void GameServicesManager::loggedInCallback(const std::string& id, const std::string& name) {
  {
    StoreTogether together;
    storedId() = id;
    storedName() = name;
    UserSettings::getInstance()->setGameServicesLogged(true);
  }
  init();
  signedIn = true;
  engine::fire(std::exchange(loginCallback, {}));
  reportGameServicesID();
}

void GameServicesManager::loggedOutCallback() {
  StoreTogether together;
  storedId() = "";
  storedName() = "";
  signedIn = false;
  UserSettings::getInstance()->setGameServicesLogged(false);
}

void GameServicesManager::reportGameServicesID() {
  if (delegate()->mainSocket->lobbyKind() != Session::Lobby) return;
  if (gameServicesId.empty() || gameServicesId == reportedId().get()) return;
  auto answered = [id = gameServicesId](const Reply& reply) {
    if (reply.ok) reportedId() = id;
  };
  ask(engine::page()->alive, command::linkAccount, {{"gameServicesId", gameServicesId}}, answered, {.secret = true});
}

void GameServicesManager::forceNextGameServicesIDReport() { reportedId() = ""; }

// ---- Achievements

void GameServicesManager::onMatchWon(int /*goalsFor*/, int goalsAgainst) {
  checkAchievements();
  auto* bridge = Bridge::getInstance();
  bridge->reportAchievement("AMATEUR_PLAYER");
  if (delegate()->match.roomType == leagueId::legend)
    bridge->reportAchievement("PROFESSIONAL_PLAYER");
  else if (delegate()->match.specialRoomMatch)
    bridge->reportAchievement("STAR_PLAYER");

  StoreTogether together;
  winSeries() = winSeries() + 1;
  reportHighest(winSeriesLadder, winSeries());
  if (goalsAgainst == 0) cleanSheets() = cleanSheets() + 1;
  reportHighest(cleanSheetLadder, cleanSheets());  // also a run that has just ended
  if (goalsAgainst != 0) cleanSheets() = 0;
}

void GameServicesManager::onMatchLose(int /*goalsFor*/, int /*goalsAgainst*/) {
  checkAchievements();
  StoreTogether together;
  winSeries() = 0;
  cleanSheets() = 0;
}

void GameServicesManager::onMatchTie(int /*goalsFor*/, int goalsAgainst) {
  checkAchievements();
  if (goalsAgainst > 0) cleanSheets() = 0;
}

void GameServicesManager::checkAchievements() {
  ask(app, command::achievementTotals, {}, [](const Reply& reply) {
    if (reply.silent) return;
    const int fans = reply.result.number("supporters");
    Bridge::getInstance()->reportScoreTaraftar(fans);
    reportHighest(totalWinLadder, reply.result.number("win"));
    reportHighest(fanLadder, fans);
  });
}

void GameServicesManager::showAchievements() { Bridge::getInstance()->showAchievements(); }

void GameServicesManager::showLeaderboardTaraftar() { Bridge::getInstance()->showLeaderboardTaraftar(); }
