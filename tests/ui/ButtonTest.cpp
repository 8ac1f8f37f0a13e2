#include "Stage.h"
#include "ui/ClipShape.h"
#include "ui/Make.h"
#include "ui/lists/CustomScrollNode.h"

namespace {

struct Buttons : Stage {
  // Adds a button, and notes its events.
  ButtonImage* add(Node* in, Place place = {.height = .2_h}) {
    auto* button = addButton(in, std::move(place), "button/green-150x50.png", nullptr);
    button->onHover([this](ButtonImage*) { said += "hover "; });
    button->onPress([this](ButtonImage*) { said += "press "; });
    button->onRelease([this](ButtonImage*) { said += "release "; });
    button->onTap([this](ButtonImage*) { said += "tap "; });
    return button;
  }
  std::string flush() { return std::exchange(said, {}); }
  std::string said;
  const Vec2 middle = engine::frame() / 2;
};

TEST_F(Buttons, TellOfAPressInOrder) {
  auto* button = add(content());
  t.tap(button);
  EXPECT_EQ(flush(), "hover press release tap ");
  EXPECT_EQ(t.played(), (std::vector<std::string>{"audio/but3.wav", "audio/but2.wav"}));

  t.press(button);
  t.step(3);
  t.drag(middle + Vec2{0, .3_h});
  t.release();
  t.step();
  EXPECT_EQ(flush(), "hover press release ") << "lifted beside it";

  t.step(10);
  button->onHold([this](ButtonImage*) { said += "hold "; });
  t.press(button);
  t.step(40);
  t.release();
  t.step();
  EXPECT_EQ(flush(), "hover press release hold ");

  button->onPressFilter([](ButtonImage*) { return false; });
  t.tap(button);
  EXPECT_EQ(flush(), "");
  button->onPressFilter({});
  button->disable();
  button->setPriority(5);
  t.tap(button);
  EXPECT_EQ(flush(), "");
}

TEST_F(Buttons, MayGoOrChangeInAllTheyTell) {
  using Told = void (ButtonImage::*)(ButtonImage::Callback);
  int acted = 0;
  const ButtonImage::Callback acts[] = {[&](ButtonImage* b) { ++acted, b->remove(); }, [&](ButtonImage* b) { ++acted, b->disable(); },
                                        [&](ButtonImage* b) { ++acted, b->onTap({}), b->onRelease({}), b->onHold({}), b->onPress({}); },
                                        [&](ButtonImage*) { ++acted, content()->removeChildren(); }};
  for (Told told : {&ButtonImage::onHover, &ButtonImage::onPress, &ButtonImage::onRelease, &ButtonImage::onHold, &ButtonImage::onTap})
    for (const auto& act : acts) {
      auto* button = add(content());
      (button->*told)(act);
      acted = 0;
      t.press(button);
      t.step(told == &ButtonImage::onHold ? 40 : 5);
      t.release();
      t.step(10);
      EXPECT_EQ(acted, 1);
      content()->removeChildren();
    }
}

TEST_F(Buttons, SwellWhilePressedAndSettle) {
  auto* button = add(content());
  button->pressScale = .9f;
  t.press(button);
  t.step(60);
  EXPECT_NEAR(button->holder->scale().x, 1.0125f, .001f);
  t.release();
  t.step(60);
  EXPECT_EQ(button->holder->scale().x, 1);
}

TEST_F(Buttons, TakeOnePressATime) {
  auto* left = add(content(), {.at = {-.4_h, 0}, .height = .2_h});
  auto* right = add(content(), {.at = {.4_h, 0}, .height = .2_h});
  t.press(left, 0);
  t.step(5);  // 83 ms
  t.press(right, 1);
  t.step(3);
  t.release(0);
  t.release(1);
  t.step();
  EXPECT_EQ(flush(), "hover press release ") << "the second finger ended the first one's press, and was too early itself";
  t.step(7);
  t.tap(right);
  EXPECT_EQ(flush(), "hover press release tap ");
}

TEST_F(Buttons, TakeATouchOnTheirWords) {
  int taps = 0;
  auto* button = addButton(content(), {.height = .2_h}, "button/green-150x50.png", "Wide words", [&] { ++taps; });
  button->setLabelOffset({0, .2_h});
  const float half = button->label->box().h / 2;
  t.tap(middle + Vec2{0, .2_h});
  EXPECT_EQ(taps, 1);
  t.press(middle + Vec2{0, .2_h});  // slips up a little
  t.step(3);
  t.drag(middle + Vec2{0, .2_h + 1.5f * half});
  t.release();
  t.step(10);
  EXPECT_EQ(taps, 2);
  t.tap(middle + Vec2{0, .2_h + 1.5f * half});
  EXPECT_EQ(taps, 2);
}

// A list half as high as the frame, with rows of a fifth of it, each with a button.
struct Lists : Buttons {
  Lists() {
    list = content()->add<CustomScrollNode>()->init(clipShape(1_h, .5_h));
    list->setPriority(5);
    for (int i = 0; i < 10; ++i) rows.push_back(add(list->content, {.at = {0, -.1_h - .2_h * float(i)}, .height = .1_h}));
    list->calculateLimitsWithHeight(true, 2_h);
    list->onScrollBegin([this](CustomScrollNode*) { said += "begin "; });
    list->onScrollEnd([this](CustomScrollNode*) { said += "end "; });
    t.step(10);
  }
  void pull(float distance, int frames = 10) {
    t.press(middle);
    for (int i = 1; i <= frames; ++i) {
      t.drag(middle + Vec2{0, distance * float(i) / float(frames)});
      t.step();
    }
  }
  void lift(int frames = 1) {
    t.release();
    t.step(frames);
  }
  float y() const { return list->content->pos().y; }
  CustomScrollNode* list = nullptr;
  std::vector<ButtonImage*> rows;
};

TEST_F(Lists, ADragFromAButtonNeverTapsIt) {
  list->content->pos({0, .1_h + .2_h * 3});  // the fourth one lies in the middle
  pull(.024_h);
  lift(20);
  EXPECT_EQ(flush(), "hover press release tap ");
  list->content->pos({0, .1_h + .2_h * 3});
  pull(.026_h);
  t.step(5);
  EXPECT_EQ(flush(), "hover press release ");
  t.drag(middle);  // back over it
  lift(20);
  EXPECT_EQ(flush(), "");
}

TEST_F(Lists, GlideAndSpringBack) {
  const float start = y();
  EXPECT_NEAR(start, .25_h, .01f);
  pull(.2_h, 4);  // a fling
  const float let = y();
  lift(20);
  EXPECT_GT(y(), let + .1_h);
  pull(-.9_h, 30);
  EXPECT_NEAR(y(), start - .15_h, 1) << "no further than the slack";
  lift(200);
  EXPECT_EQ(y(), start);
}

TEST_F(Lists, TellOfTheirEndsInTurn) {
  pull(-.14_h);
  lift(60);
  EXPECT_NE(said.find("begin "), said.npos);
  said.clear();
  pull(-.14_h);
  lift(60);
  EXPECT_EQ(said.find("begin "), said.npos) << "not before the end was seen";
  for (int i = 0; i < 6; ++i) pull(.4_h, 3), lift(40);
  t.step(200);
  EXPECT_NE(said.find("end "), said.npos);
  EXPECT_EQ(y(), list->maxY);
}

TEST_F(Lists, MayBeFilledAnewOrGoWhenTheyTellOfAnEnd) {
  list->onScrollBegin([&](CustomScrollNode*) {
    list->reset();
    for (int i = 0; i < 30; ++i) list->addRow(.1_h);
  });
  pull(-.14_h);
  lift(60);
  EXPECT_NEAR(list->maxY, 3_h - .25_h, 1);
  list->onScrollEnd([](CustomScrollNode* l) { l->remove(); });
  list->content->pos({0, list->maxY});
  t.step(3);
  EXPECT_TRUE(content()->children().empty());
}

TEST_F(Lists, HideTheirRowsFromTouchesOutside) {
  const Vec2 belowView = middle - Vec2{0, .3_h};
  t.tap(belowView);
  EXPECT_EQ(flush(), "");
  list->setDisabledSpaceFromTop(.2_h);
  t.tap(middle + Vec2{0, .15_h});  // the first row, beneath a header
  EXPECT_EQ(flush(), "");
  list->disableScrolling();
  pull(.2_h);
  lift(20);
  EXPECT_EQ(y(), .25_h);
}

TEST_F(Lists, OfThousandsHoldOnlyTheRowsInView) {
  int chosen = -1;
  list->reset();
  for (int i = 0; i < 5000; ++i)
    addButton(list->addRow(.1_h), {.height = .08_h}, "button/green-150x50.png", sformat("no %d.", i), [&chosen, i] { chosen = i; });
  EXPECT_NEAR(list->maxY, 500_h - .25_h, 1);
  for (int row : {4999, 2500, 0}) {
    list->content->pos({0, std::clamp(.1_h * (float(row) + .5f), list->minY, list->maxY)});
    t.step(10);
    EXPECT_LE(list->content->children().size(), 9u);
    ASSERT_TRUE(t.findText(sformat("no %d.", row)));
    t.tap(t.findText(sformat("no %d.", row)));
    EXPECT_EQ(chosen, row);
  }
  list->reset();
  t.step(2);
  EXPECT_FALSE(t.findText("no "));
}

TEST_F(Lists, BringARowIntoView) {
  bool there = false;
  list->focusToItem(-1_h, true, [&] { there = true; });
  t.step(33);  // half a second, at most
  EXPECT_TRUE(there);
  EXPECT_NEAR(y(), 1_h, 1);
}

}  // namespace
