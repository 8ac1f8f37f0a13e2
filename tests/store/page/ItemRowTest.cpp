#include <gtest/gtest.h>

#include "Play.h"
#include "store/page/ItemRow.h"

namespace {

struct BlankTiles : TabTiles {
  explicit BlankTiles(int& made) : made(made) {}
  int count() const override { return 2000; }
  int start() const override { return 1990; }
  void fill(Node*, int) override { ++made; }
  StoreOffer select(int position) override { return {.index = position}; }
  int& made;
};

struct LongRow : testing::Test {
  LongRow() {
    engine::showPage(engine::make<Node>());
    t.step(2);
    row = engine::page()->add<ItemRow>({.at = {640, 200}});
    row->onItemSelected = [this](const StoreOffer& offer) { chosen = offer.index; };
    restart();
  }
  void restart() { row->show(std::make_unique<BlankTiles>(made), 0); }
  // Returns the number of the tile on which the row comes to rest.
  int swipe(float distance, float seconds, int rate = 60) {
    const int frames = int(seconds * float(rate));
    const float dt = 1 / float(rate);
    t.press(Vec2{700, 350});
    t.step(1, dt);
    for (int i = 1; i <= frames; ++i) {
      t.drag(Vec2{700 + distance * float(i) / float(frames), 350});
      t.step(1, dt);
    }
    t.release();
    t.step(4 * rate, dt);
    EXPECT_EQ(row->focusedTile()->pos().x, 0);
    return chosen;
  }

  Play t;
  ItemRow* row = nullptr;
  int made = 0;
  int chosen = -1;
};

TEST_F(LongRow, MakesOnlyTheTilesInViewAndRestsOnOne) {
  EXPECT_LE(made, 9);
  EXPECT_EQ(swipe(-60, 1), 1991);
  EXPECT_EQ(swipe(60, 1), 1990);
  EXPECT_EQ(swipe(4, .2f), 1990);
  for (int i = 0; i < 6; ++i) swipe(-450, .1f);
  EXPECT_EQ(chosen, 1999);
}

TEST_F(LongRow, AFlingGoesAsFarAtAnyFrameRate) {
  const int usual = swipe(500, .2f);
  EXPECT_LT(usual, 1988);
  for (int rate : {30, 144}) {
    restart();
    EXPECT_EQ(swipe(500, .2f, rate), usual) << rate;
  }
}

TEST_F(LongRow, ATapBesideTheCentreStepsEveryTime) {
  for (int expected : {1991, 1992}) {
    t.tap(Vec2{1000, 350});
    t.step(60);
    EXPECT_EQ(chosen, expected);
  }
  t.tap(Vec2{300, 350});
  t.step(60);
  EXPECT_EQ(chosen, 1991);
}

}  // namespace
