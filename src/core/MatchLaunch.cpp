#include "AssetPreloadManager.h"
#include "Busy.h"
#include "Delegate.h"
#include "Json.h"
#include "Words.h"
#include "engine/Clock.h"

void launchMatch(MatchSetup setup, float wait, bool fade) {
  static Alive::Token underWay;  // ends with the page from which the launch started
  if (underWay) return;
  const Alive::Token here = engine::page()->alive;
  underWay = here;
  const bool bomb = setup.has(RoomFeature::bombBall);
  // The overlay and the wait belong to the page: a change on the way cancels everything.
  auto open = [setup = std::move(setup), fade] {
    underWay = {};
    delegate()->match = setup;
    delegate()->page("Game", setup.params, fade);
  };
  engine::after(here, wait, [here, bomb, open, busy = Busy(0.f)] {
    AssetPreloadManager::getInstance()->preloadGameAssets(bomb, engine::guard(here, [open, busy]() mutable { open(); }));
  });
}

std::set<RoomFeature> featuresOf(int league) {
  switch (league) {
    case 6:
      return {RoomFeature::noSuperPowers};
    case 7:
      return {RoomFeature::fireball};
    case 9:
      return {RoomFeature::chaos, RoomFeature::noSuperPowers};
    case 10:
      return {RoomFeature::randomItem, RoomFeature::noSuperPowers};
    case 20:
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
