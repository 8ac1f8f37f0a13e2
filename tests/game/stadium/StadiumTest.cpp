#include "game/stadium/Stadium.h"

#include "core/Stored.h"
#include "engine/draw/Screen.h"
#include "game/BareStage.h"
#include "game/stadium/CrowdMotion.h"
#include "game/stadium/NameTag.h"
#include "game/stadium/StadiumLook.h"

namespace {

StadiumSide fullHouse(int jersey, std::string name) {
  return {.supporters = 100,
          .drum = true,
          .torch = true,
          .flag = true,
          .nameTag = name,
          .jersey = jersey,
          .teamName = name,
          .teamNumber = jersey};
}

int countOf(Node* in, const std::string& name) { return int(allNamed(in, name).size()); }

TEST(StadiumLook, FollowsHourThemeAndKindOfMatch) {
  BareStage t;
  const struct {
    MatchSetup match;
    const char *skySetting, *bannerSetting;
    bool feast, sponsor;
    const char *sky, *stand, *billboard;
  } cases[] = {
      {{}, "day", "default", false, false, "game/sky.png", "game/tribun-zemin.png", "game/tribun-reklam.png"},
      {{.tutorialMatch = true}, "day", "default", false, true, "game/skyNight.jpg", "game/tribun-zemin.png", "game/tribun-reklam.png"},
      {{},
       "night",
       "auto",
       true,
       false,
       "game/skyNight.jpg",
       "game/ramadan-theme/tribun-zemin-gece.png",
       "game/ramadan-theme/tribun-reklam.png"},
      {{.roomType = 3},
       "noon",
       "ramadan",
       true,
       false,
       "page/modes/sky_noon.png",
       "game/tribun-zemin.png",
       "game/ramadan-theme/tribun-reklam.png"},
      {{}, "day", "auto", true, true, "game/sky.png", "VARNHOLT/tribun-zemin-varnholt.png", "VARNHOLT/tribun-reklam-varnholt.jpg"},
      {{.largeStadium = true}, "day", "default", true, true, "game/sky.png", "game/teamStadium/tribun-zemin.png", ""},
  };
  for (const auto& c : cases) {
    delegate()->match = c.match;
    delegate()->matchSky = c.skySetting;
    delegate()->matchBanner = c.bannerSetting;
    delegate()->sponsorEvent = c.sponsor;
    Stored<bool>("specialThemeActive") = c.feast;
    const StadiumLook look = StadiumLook::choose();
    EXPECT_EQ(look.sky, c.sky);
    EXPECT_EQ(look.stand, c.stand);
    EXPECT_EQ(look.billboard.file, c.billboard);
  }
}

TEST(NameTag, HangsSoThatItCanBeRead) {
  BareStage t({}, {.pictures = false});
  for (const auto& [name, hung] : {std::pair{"ada 12", "ADA12"}, {"لاعب 12", "12بعال"}, {"שרה", "הרש"}, {"Игрок", "Игрок"}}) {
    auto* stand = t.centre->add<Node>();
    addNameTag(stand, {.width = 700, .height = 200}, name, 1, -1);
    std::map<float, std::string> letters;  // from left to right
    for (Node* part : stand->children())
      if (const auto* letter = dynamic_cast<Label*>(part)) letters[letter->pos().x] = letter->text();
    std::string read;
    for (const auto& [x, letter] : letters) read += letter;
    EXPECT_EQ(read, hung);
  }
}

TEST(Crowd, ItemsAndSupportersDecideWhoIsSeated) {
  BareStage t({}, {.pictures = false});
  auto* stadium = t.centre->add<Stadium>();
  stadium->createStadium({.supporters = 100, .jersey = 99}, {.nameTag = "x", .jersey = -1});
  EXPECT_EQ(countOf(stadium, "fan"), 80);
  stadium->createStadium({.torch = true, .flag = true}, {.drum = true, .nameTag = " "});
  EXPECT_EQ(countOf(stadium, "torch"), 30);
  EXPECT_EQ(countOf(stadium, "flag"), 30);
  EXPECT_GE(countOf(stadium, "drum"), 8);
  EXPECT_EQ(countOf(stadium, "fan"), 60 + countOf(stadium, "drum"));

  delegate()->match.largeStadium = true;
  bool told = false;
  stadium->onTeamStadium = [&] { told = true; };
  stadium->createStadium({.supporters = 100}, {.supporters = 100});
  const auto halves = allNamed(stadium, "fans");
  EXPECT_GT(countOf(halves.at(0), "fan"), 40);
  EXPECT_EQ(halves.at(0)->children().size(), halves.at(1)->children().size());
  EXPECT_TRUE(told);
}

TEST(Crowd, OnlyTheScoringSideJumpsAndCalmsDownAgain) {
  BareStage t({}, {.pictures = false});
  auto* stadium = t.centre->add<Stadium>();
  stadium->newExcitement(1);  // nobody is there yet
  stadium->step(1);
  stadium->createStadium(fullHouse(1, ""), fullHouse(2, ""));
  const auto heights = [&](int half) {
    std::vector<float> all;
    for (Node* fan : allNamed(allNamed(stadium, "fans").at(half), "fan")) all.push_back(fan->pos().y);
    return all;
  };
  const auto play = [&](int frames) {
    for (int i = 0; i < frames; ++i) stadium->step(1 / 60.f);
  };
  const auto left = heights(0), right = heights(1);
  stadium->newExcitement(2);
  play(80);
  EXPECT_EQ(heights(0), left);
  EXPECT_NE(heights(1), right);
  play(360);
  EXPECT_EQ(heights(1), right);
}

TEST(Crowd, NoRunOfGoalsSendsAFanThroughTheRoof) {
  FanMotion fan;
  float highest = 0;
  for (int i = 0; i < 2000; ++i) {
    if (i % 200 == 0) fan.cheer();
    fan.step(1);
    highest = std::max(highest, fan.height);
  }
  EXPECT_NEAR(highest, 15, 2);
}

struct StadiumIn : testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Widths, StadiumIn, testing::Values(960, 1280, 1680), testing::PrintToStringParamName());

TEST_P(StadiumIn, FillsTheFrameWithFewDrawCalls) {
  BareStage t({}, {.size = {float(GetParam()), 720}});
  auto* stadium = t.centre->add<Stadium>();
  const struct {
    const char *name, *sky;
    bool feast, team;
  } looks[] = {{"day", "day", false, false},
               {"noon", "noon", false, false},
               {"night", "night", false, false},
               {"feast", "night", true, false},
               {"team", "night", false, true}};
  int jersey = 0;
  for (const auto& look : looks) {
    SCOPED_TRACE(look.name);
    delegate()->matchSky = look.sky;
    delegate()->matchBanner = look.feast ? "ramadan" : "default";
    delegate()->cupTheme = look.feast;
    delegate()->match = {.largeStadium = look.team, .stadiumScale = look.team && GetParam() > 960 ? 1.19f : 1};
    jersey += 2;
    stadium->createStadium(fullHouse(jersey - 1, "Ada"), fullHouse(jersey, "Night Owls United"));
    t.centre->add<Sprite>({.at = {-.2_w, .06_h}, .height = 16_u}, Art("game/atlas.png", {81, 327, 50, 50}));
    t.step();
    t.pixel({});  // draws
    const engine::Image picture = engine::Screen::image();
    int gaps = 0;  // black pixels, because nothing in the stadium is pitch black
    for (int x : {0, picture.w * 2 / 5, picture.w - 1})
      for (int y = 0; y < picture.h; ++y) gaps += picture.at(x, y) == Color{0, 0, 0};
    EXPECT_EQ(gaps, 0);
    EXPECT_LE(t.drawn.drawCalls, 9);
    t.keepPicture(sformat("stadium-%i-%s", GetParam(), look.name));
  }
}

}  // namespace
