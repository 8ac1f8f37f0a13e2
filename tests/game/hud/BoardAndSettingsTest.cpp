#include "Monkey.h"
#include "Play.h"
#include "game/BareStage.h"
#include "game/hud/MenuInGame.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/page/Api.h"
#include "game/stadium/Api.h"

namespace {

ScoreBoard* addShownBoard(BareStage& t) {
  auto* board = t.centre->add<ScoreBoard>({.at = {0, .5_h - 30_u * getSceneScale()}, .scale = getSceneScale()});
  board->show();
  t.wait(.6f);
  return board;
}

std::string clockText(BareStage& t) { return static_cast<Label*>(allNamed(t.centre, "clock").at(0))->text(); }

TEST(ScoreBoard, TheClockGivesWayToExtraTimeAndTheGoldenBall) {
  BareStage t;
  ScoreBoard* board = addShownBoard(t);
  board->setTime(42);
  t.sleep(16.5);
  board->setTime(42);
  EXPECT_EQ(board->getSecondsPassedSinceLastTimeChange(), 16);
  board->setTime(-1);
  EXPECT_EQ(board->getSecondsPassedSinceLastTimeChange(), 0);
  EXPECT_EQ(clockText(t), "42");

  board->plusTime(30);
  board->makeGold();
  EXPECT_FALSE(board->goldenGoal);
  t.wait(1.1f);
  EXPECT_TRUE(t.findText("42"));
  board->makeGold();
  board->setTime(7);
  EXPECT_EQ(clockText(t), "");
  board->reset();
  board->setTime(90);
  EXPECT_EQ(clockText(t), "90");
}

TEST(ScoreBoard, AMatchWithoutEndStaysWithinTheClock) {
  BareStage t;
  ScoreBoard* board = addShownBoard(t);
  const Node* clock = allNamed(t.centre, "clock").at(0);
  board->setTime(888);
  const float width = clock->size().x;
  board->setTime(8888);
  EXPECT_LT(clock->size().x, width * 1.05f);
}

TEST(ScoreBoard, ARandomLengthStaysASecretInTheRematchToo) {
  BareStage t({.roomFeatures = {RoomFeature::refereeEndsAnyTime}});
  ScoreBoard* board = addShownBoard(t);
  board->makeGold();
  board->reset();
  board->setTime(55);
  EXPECT_EQ(clockText(t), "?");
}

TEST(ScoreBoard, CountsEachSidesPowersBesideItsGoals) {
  BareStage t;
  ScoreBoard* board = addShownBoard(t);
  board->setP1Ticks(2);
  board->setP2Ticks(3);
  for (const auto& [side, shown] : {std::pair{"1", 2}, {"2", 3}}) {
    const std::vector<Node*> marks = allNamed(t.centre, std::string("powers") + side);
    EXPECT_EQ(std::ranges::count_if(marks, [](const Node* mark) { return mark->visible(); }), shown);
    for (const Node* mark : marks) EXPECT_LT(std::abs(mark->pos().x - t.find(std::string("goals") + side)->pos().x), 25_u);
  }
}

TEST(SettingsMenu, ExitClosesItBeforeTheSceneHears) {
  BareStage t;
  auto* menu = t.centre->add<MenuInGame>();
  std::string heard;
  menu->onToggle([&](bool open) { heard += open ? "open " : "closed "; });
  menu->onClick([&](const std::string& button, int) { heard += button + (menu->isOpen() ? " too early" : ""); });
  t.step();
  EXPECT_FALSE(t.find("exit"));
  t.tap(t.find("settings"));
  t.wait(.2f);
  t.tap(t.find("exit"));
  EXPECT_EQ(heard, "open closed exit");
}

TEST(Hud, StandsTheMonkey) {
  Play game;
  const auto addControls = [] {
    Node* content = Page::current()->content();
    if (content->child("hud")) return;
    Node* hud = content->add<Node>({.z = 1000, .name = "hud"});
    hud->add<MenuInGame>();
    auto* emotes = hud->add<SmileyNode>();
    emotes->buttonToLeft();
    emotes->run(engine::eachFrame([emotes](float dt) { emotes->scrollUpdate(dt); }));
    auto* powers = hud->add<MenuInGameUseItem>();
    powers->onItemUsed([powers](const std::string& power, int) {
      if (power == "freeze") powers->restoreItem("clone");
      powers->displayDiamondItems(true, 3);  // builds the fan anew under the finger
    });
    powers->setSelected({"clone", "freeze", "playerup", "plustime"});
    powers->reset();
  };
  letMonkeyLoose(game, {.open = addControls});
}

struct HudShape {
  Vec2 size;
  const char* language;
  friend void PrintTo(const HudShape& shape, std::ostream* out) { *out << shape.language; }
};
struct WholeHud : testing::TestWithParam<HudShape> {};
INSTANTIATE_TEST_SUITE_P(In, WholeHud,
                         testing::Values(HudShape{{1280, 720}, "en"}, HudShape{{1600, 720}, "de"}, HudShape{{960, 720}, "ar"}));

// Fails when a picture is missing in a language. Look at the pictures that it keeps.
TEST_P(WholeHud, IsDrawn) {
  BareStage t({}, {.size = GetParam().size, .language = GetParam().language});
  const std::string name = std::string("hud-") + GetParam().language;
  t.centre->add<Stadium>()->createStadium({.supporters = 70, .jersey = 3}, {.supporters = 70, .jersey = 4});
  ScoreBoard* board = addShownBoard(t);
  board->setName1("ada");
  board->setName2("a_very_long_name");
  board->setCountry1("TR");
  board->setCountry2("DE");
  board->setTime(120);
  board->setScore1(12);
  board->setP1Ticks(5);
  board->setP2Ticks(2);
  auto* powers = t.centre->add<MenuInGameUseItem>();
  auto* settings = t.centre->add<MenuInGame>();
  auto* emotes = t.centre->add<SmileyNode>();
  emotes->buttonToLeft();
  powers->displayDiamondItems(true, 3);
  powers->open();
  t.wait(.5f);
  t.keepPicture(name + "-powers");
  powers->close();
  emotes->toggle();
  for (int i = 0; i < 60; ++i) t.step(), emotes->scrollUpdate(1 / 60.f);
  t.keepPicture(name + "-emotes");
  emotes->toggle();
  emotes->hideButton();
  settings->toggle();
  board->makeGold();
  t.wait(.5f);
  t.keepPicture(name + "-settings");
}

}  // namespace
