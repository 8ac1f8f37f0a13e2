#include "rooms/seasons/PopupSeasonEnd.h"

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Commands.h"

namespace {

struct Place {
  const char* language;
  int rank;
  const char *number, *words;
  friend void PrintTo(const Place& place, std::ostream* out) { *out << place.language << place.rank; }
};
using SeasonEnd = testing::TestWithParam<Place>;
INSTANTIATE_TEST_SUITE_P(, SeasonEnd,
                         testing::Values(Place{"en", 1203, "1.203rd", "place"}, Place{"de", 1203, "1.203.", "Platz"},
                                         Place{"tr", 12, "12.", "sıradasın"}, Place{"fr", 1, "1re", "place"}, Place{"fr", 2, "2e", "place"},
                                         Place{"ar", 17, "17", "ترتيبك"}),
                         testing::PrintToStringParamName());

TEST_P(SeasonEnd, NamesThePlaceAsTheLanguageDoes) {
  FakeServer server;
  Play t(&server, {.pictures = false, .language = GetParam().language});
  server.answer(command::playerRank, [](const Json&) {
    return Body{{"status", "ok"}, {"result", Body{{"players", "2000"}, {"rank", GetParam().rank}}}}.text();
  });
  openPopup<PopupSeasonEnd>(6);
  ASSERT_TRUE(t.comes([&] { return t.findText(GetParam().words); }));
  EXPECT_EQ(static_cast<Label*>(t.findText(GetParam().words))->text(), GetParam().words);
  EXPECT_TRUE(t.findText(GetParam().number));
}

}  // namespace
