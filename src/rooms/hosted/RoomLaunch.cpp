#include "RoomLaunch.h"

#include <algorithm>

#include "RoomRules.h"
#include "core/Words.h"

int leagueOfMode(const std::string& mode) {
  if (mode == "randomPower") return leagueId::randomItem;
  if (mode == "fireball") return leagueId::fireball;
  if (mode == "noPowers") return leagueId::noPowers;
  if (mode == "bomb") return leagueId::bomb;
  return leagueId::amateur;
}

MatchSetup roomMatchSetup(const Json& push) {
  const Json rules = push.object("rules");
  const int league = leagueOfMode(rules.text("mode"));
  MatchSetup setup{.params = serverParams(push), .multiplayerMatch = true, .playerRoomMatch = true, .roomFeatures = featuresOf(league)};
  if (powerSlotsOf(rules) == 0) setup.roomFeatures.insert(RoomFeature::noSuperPowers);
  setup.params["params_ball"] = to_string(rules.number("ball", 1));
  setup.params["params_goalarea"] = to_string(rules.real("goalArea", 1));
  setup.params["params_stadium"] = to_string(rules.number("stadium", 1));
  setup.params["params_time"] = to_string(rules.number("time", 90));
  setup.params["params_leagueID"] = to_string(league);
  return setup;
}

MatchSetup watchedMatchSetup(const Json& result) { return {.params = serverParams(result), .multiplayerMatch = true, .spectating = true}; }

int powerSlotsOf(const Json& rules) {
  constexpr int usual = 3;
  return rules.isInteger("powerSlots") ? std::clamp(rules.number("powerSlots", usual), 0, mostPowerSlots) : usual;
}

bool powerAllowedBy(const Json& rules, const std::string& key) {
  if (match::itemFromName(key) == match::Item::PlusTime && !rules.flag("timed", true)) return false;
  const auto listed = listedPowers(rules);
  return !listed || std::ranges::count(*listed, key);
}
