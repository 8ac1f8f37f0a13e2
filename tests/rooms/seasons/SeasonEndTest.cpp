#include "rooms/seasons/PopupSeasonEnd.h"

#include "Play.h"
#include "rooms/seasons/Commands.h"

namespace {

struct Place {
  const char *language, *number, *words;
  friend void PrintTo(const Place& place, std::ostream* out) { *out << place.language; }
};
using SeasonEnd = testing::TestWithParam<Place>;
INSTANTIATE_TEST_SUITE_P(, SeasonEnd,
                         testing::Values(Place{"en", "1.203rd", "place"}, Place{"de", "1.203.", "Platz"}, Place{"tr", "1.203.", "sıradasın"},
                                         Place{"ru", "1.203-е", "место"}, Place{"ar", "1.203", "ترتيبك"}),
                         [](auto& place) { return place.param.language; });

TEST_P(SeasonEnd, NamesThePlaceAsTheLanguageDoes) {
  FakeServer server;
  Play t(&server, {.pictures = false, .language = GetParam().language});
  server.answer(command::playerRank, [](const Json&) { return R"({"status":"ok","result":{"players":"2000","rank":1203}})"; });
  openPopup<PopupSeasonEnd>(6);
  ASSERT_TRUE(t.comes([&] { return t.findText("1.203"); }));
  EXPECT_EQ(static_cast<Label*>(t.findText("1.203"))->text(), GetParam().number);
  EXPECT_EQ(static_cast<Label*>(t.findText(GetParam().words))->text(), GetParam().words);
}

}  // namespace
