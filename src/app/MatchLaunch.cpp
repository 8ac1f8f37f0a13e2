#include <memory>
#include <optional>

#include "AssetPreloadManager.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/Json.h"
#include "core/Words.h"
#include "engine/Clock.h"
#include "game/page/Api.h"
#include "rooms/hosted/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

// A launch, from the call until "Game" opens. The steps that are still to come own it.
struct Launch {
  MatchSetup setup;
  float wait;
  bool fade;
  Alive alive = Alive::under(engine::page()->alive);  // a page change meanwhile cancels the launch
  std::optional<Busy> busy{};
};
std::weak_ptr<Launch> underWay;
std::optional<MatchSetup> opening;  // until its page begins

void openMatch(const Launch& launch) {
  opening = launch.setup;
  delegate()->page("Game", launch.setup.params, launch.fade);
}

void begin(const std::shared_ptr<Launch>& launch) {
  if (delegate()->pageSwitching) {
    engine::after(launch->alive, 0, [launch] { begin(launch); });
    return;
  }
  launch->busy.emplace(0.f);
  engine::after(launch->alive, launch->wait, [launch] {
    AssetPreloadManager::getInstance()->preloadGameAssets(launch->setup.has(RoomFeature::bombBall),
                                                          engine::guard(launch->alive, [launch] { openMatch(*launch); }));
  });
}

}  // namespace

void launchMatch(MatchSetup setup, float wait, bool fade) {
  if (delegate()->isCutOff()) return;
  if (!setup.playerRoomMatch && !setup.spectating) PlayerRooms::getInstance()->playElsewhere();
  setup.teamLeagueMatch = !setup.alone() && !setup.multiplayerMatch && setup.roomType == leagueId::team;
  cancelLaunch();
  auto launch = std::make_shared<Launch>(Launch{std::move(setup), wait, fade});
  underWay = launch;
  begin(launch);
}

void cancelLaunch() {
  const auto launch = underWay.lock();
  if (!launch) return;
  launch->alive.end();
  launch->busy.reset();
}

bool launchIfFree(MatchSetup setup, float wait) {
  const Delegate& d = *delegate();
  const bool onMatchPage = d.pageState == pages::Game;
  const bool toldTwice = onMatchPage && setup.params == matchOnPage().params;
  if (d.isCutOff() || toldTwice || Game::isAtStake()) return false;
  // A match page is built on its popups, so they stay until it goes. And it needs no wait, because everything is loaded.
  if (!onMatchPage) PopupManager::getInstance()->closeAllPopups(d.pageState);
  launchMatch(std::move(setup), onMatchPage ? 0 : wait);
  return true;
}

MatchSetup& beginMatch() {
  if (opening) delegate()->match = *std::exchange(opening, std::nullopt);
  return delegate()->match;
}

const MatchSetup& matchOnPage() { return opening ? *opening : delegate()->match; }

void forgetMatch() {
  delegate()->match = {.roomType = delegate()->match.roomType};
  AssetPreloadManager::getInstance()->releasePictures();
}

std::set<RoomFeature> featuresOf(int league) {
  switch (league) {
    case leagueId::noPowers:
      return {RoomFeature::noSuperPowers};
    case leagueId::fireball:
      return {RoomFeature::fireball};
    case leagueId::chaos:
      return {RoomFeature::chaos, RoomFeature::noSuperPowers};
    case leagueId::randomItem:
      return {RoomFeature::randomItem, RoomFeature::noSuperPowers};
    case leagueId::bomb:
      return {RoomFeature::bombBall};
    default:
      return {};
  }
}

std::map<std::string, std::string> serverParams(const Json& match) {
  return {{"ranked", "false"},
          {"iid", match.text("iid")},
          {"serverip", match.text("server.ip")},
          {"serverport", std::to_string(match.number("server.port"))},
          {"params_ball", "1"},
          {"params_goalarea", "1"},
          {"params_matches", "1"},
          {"params_stadium", "1"},
          {"params_time", "90"},
          {"params_leagueID", "0"},
          {"params_goldValue", "0"}};
}
