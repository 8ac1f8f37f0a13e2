// Every screen of the game, in three languages and shapes of frame. It leaves its contact sheets in build/tour.
// TOUR="tr-4x3 ru-20x9" in the environment puts others in their place; ctest knows only the usual ones, so run build/check/test_tour.
#include <gtest/gtest.h>

#include <cstdlib>
#include <sstream>

#include "core/Words.h"
#include "tour/Flaws.h"
#include "tour/Screens.h"
#include "tour/Sheets.h"
#include "tour/route/Tourist.h"

namespace {

struct Trip {
  const tour::Leg* leg;
  std::string view;  // "de-4x3"

  Play::Options options() const {
    constexpr float height = 480;
    float wide = 16;
    float high = 9;
    std::sscanf(view.c_str(), "%*2s-%fx%f", &wide, &high);
    return {.size = {std::round(height * wide / high), height}, .language = view.substr(0, 2)};
  }
  friend void PrintTo(const Trip& trip, std::ostream* out) { *out << trip.leg->name << "_" << stringReplace(trip.view, "-", "_"); }
};

std::vector<Trip> trips() {
  const char* wanted = std::getenv("TOUR");
  std::istringstream views(wanted ? wanted : "en-16x9 de-4x3 ar-20x9");
  std::vector<Trip> all;
  for (std::string view; views >> view;)
    for (const tour::Leg& leg : tour::legs()) all.push_back({&leg, view});
  return all;
}

// Waits a little if there are flaws, because something may still be moving to its place.
std::vector<std::string> lastingFlaws(tour::Tourist& t, const tour::Stop& stop) {
  t.until([&] { return flawsOnScreen(stop.parks).empty(); }, 3);
  return flawsOnScreen(stop.parks);
}

using Tour = testing::TestWithParam<Trip>;

TEST_P(Tour, FindsEveryScreenInOrder) {
  const Trip& trip = GetParam();
  tour::Tourist t(*trip.leg, trip.options());
  Sheets sheets;
  screens::Names shown;
  for (const tour::Stop& stop : trip.leg->stops) {
    EXPECT_NO_THROW(t.visit(stop)) << stop.name;
    for (const std::string& flaw : lastingFlaws(t, stop)) ADD_FAILURE() << stop.name << ": " << flaw;
    sheets.add(stop.name);
    shown.merge(screens::open());
    for (const std::string& file : t.missing()) ADD_FAILURE() << stop.name << ": There is no packaged file " << file;
  }
  const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../tour" / trip.view;
  sheets.save(folder / trip.leg->name);
  if (HasFailure()) return;
  for (const std::string& screen : screens::neverShown(folder, trip.leg->name, shown))
    ADD_FAILURE() << "No stop in tests/tour/route/Stops.cpp shows " << screen;
}

INSTANTIATE_TEST_SUITE_P(, Tour, testing::ValuesIn(trips()), testing::PrintToStringParamName());

}  // namespace
