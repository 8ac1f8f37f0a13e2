#include "MatchContext.h"

#include <algorithm>

#include "core/Delegate.h"
#include "rooms/cups/Api.h"

namespace {

bool playsInLargeStadium(const MatchContext& context) {
  const MatchSetup& setup = context.setup;
  if (setup.teamLeagueMatch) return true;
  if (setup.multiplayerMatch) return context.param("params_stadium") == "2";
  return context.customMatch() && ZebCupManager::getInstance()->secondStadium;
}

// Narrower frames have less room to zoom into the wider field.
float largeStadiumZoom() {
  const float narrower = std::max(0.f, 1.775f - 1_w / 1_h);
  return std::max(1.f, 1.19f - narrower * 1.5f);
}

std::string returnActionOf(const MatchSetup& setup) {
  if (setup.playerRoomMatch) return "playerRoom";
  if (setup.spectating) return "liveMatches";
  if (setup.multiplayerMatch && setup.teamWallMatch) return "openTeam";
  if (setup.teamLeagueMatch) return "openTeamMatch";
  return setup.specialRoomMatch ? "openPlaySpecial" : "openPlay";
}

}  // namespace

MatchContext::MatchContext() : setup(beginMatch()), pageParams(delegate()->pageParams) {
  setup.robotMatch = false;
  setup.prizeAtStart = setup.prize;

  const bool fromHome = setup.cupMatch || setup.multiplayerMatch || setup.teamLeagueMatch;
  returnPage = fromHome && !setup.playerRoomMatch && !setup.spectating ? "Modes" : "Menu";
  returnAction = returnActionOf(setup);

  setup.largeStadium = playsInLargeStadium(*this);
  setup.stadiumScale = setup.largeStadium ? largeStadiumZoom() : 1;
  if (!setup.largeStadium) return;
  auto extra = [](const char* name) { return float(delegate()->number(name)); };
  stadiumExtraSize = {extra("stadiumSizeExtraWidth"), extra("stadiumSizeExtraHeight")};
  fieldScale = goalLine / (goalLine + stadiumExtraSize.x);
}

std::string MatchContext::param(const std::string& name) const {
  const auto found = pageParams.find(name);
  return found == pageParams.end() ? "" : found->second;
}

std::map<std::string, std::string> MatchContext::returnParams() const { return {{returnAction, "OK"}}; }

bool MatchContext::customMatch() const { return setup.cupMatch && ZebCupManager::getInstance()->customMatch; }

const ZebCupObjective& MatchContext::objective() const {
  static const ZebCupObjective none;
  return setup.cupMatch ? ZebCupManager::getInstance()->objective : none;
}
