// The tour once more, at a server that garbles what it sends. The sanitizers judge, and no overlay may stay.
// WILD=all in the environment tries every garbling on every leg. ctest knows only the usual ones: run build/check/test_wild.
#include <gtest/gtest.h>

#include <cstdlib>

#include "core/Commands.h"
#include "standin/Garble.h"
#include "teams/service/Commands.h"
#include "tour/route/Tourist.h"

namespace {

struct WildTrip {
  std::string leg;
  std::string garbling;
  int command = 0;  // the only one that is garbled, if the way would end early otherwise; 0: all

  friend void PrintTo(const WildTrip& trip, std::ostream* out) { *out << trip.leg << "_" << trip.garbling; }
};

std::vector<WildTrip> usualTrips() {
  return {{"Home", "most"},
          {"Home", "hollow"},
          {"Social", "most"},
          {"Social", "mistyped"},
          {"Lobby", "most"},
          {"Room", "least"},
          {"Store", "most"},
          {"Money", "least"},
          {"Match", "least", command::matchResult},
          {"NoTeam", "most"},
          {"Team", "least"},
          {"Weekend", "most", command::teamMatchesPage},
          {"Weekend", "emptied", command::teamMatchesPage}};
}

std::vector<WildTrip> allTrips() {
  std::vector<WildTrip> trips;
  for (const tour::Leg& leg : tour::legs())
    for (const standin::Garbling& garbling : standin::garblings())
      if (!leg.offline) trips.push_back({leg.name, garbling.name});
  return trips;
}

bool wantsAll() { return std::getenv("WILD"); }

// A screen may stay away if it has no valid data to show.
bool reaches(tour::Tourist& t, tour::Stop stop) {
  stop.rest = std::min(stop.rest, 1.f);
  try {
    t.visit(stop);
    return true;
  } catch (const tour::Lost&) { return false; }
}

using Wild = testing::TestWithParam<WildTrip>;

TEST_P(Wild, HarmsNoScreen) {
  constexpr float longestOverlay = 45;  // seconds
  const WildTrip& trip = GetParam();
  const auto leg = std::ranges::find(tour::legs(), trip.leg, &tour::Leg::name);
  ASSERT_NE(leg, tour::legs().end());
  const standin::Garbler garbler(trip.garbling, trip.command);
  tour::Tourist t(*leg, {.size = {640, 360}, .pictures = false});
  t.patience = trip.leg == "Match" ? 20 : 3;

  int reached = 0;
  bool there = true;
  for (const tour::Stop& stop : leg->stops) {
    if (stop.goesOn && !there) continue;
    there = reaches(t, stop);
    reached += there;
    EXPECT_TRUE(t.until([&] { return !t.find("loading"); }, longestOverlay)) << stop.name << ": The loading overlay stays.";
  }
  EXPECT_TRUE(reached > 0 || wantsAll()) << "This trip tries nothing.";
  t.missing();  // clears the list, because garbled numbers name pictures that don't exist
}

INSTANTIATE_TEST_SUITE_P(, Wild, testing::ValuesIn(wantsAll() ? allTrips() : usualTrips()), testing::PrintToStringParamName());

}  // namespace
