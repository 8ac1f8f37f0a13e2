#include "Heard.h"
#include "engine/Input.h"

#include <gtest/gtest.h>

#include "engine/Clip.h"
#include "engine/Testing.h"

using namespace engine;

namespace {

// Claims every finger and notes its touches: "name+" began, ">" moved, "-" ended, "x" cancelled.
struct Pad : Node {
  explicit Pad(std::string name, bool swallow = false, bool first = false) {
    this->name(name);
    auto say = [name](const char* what) { return [=](const Touch&) { heard += name + what + " "; }; };
    onTouch({.began = [=](const Touch& t) { return say("+")(t), true; },
             .moved = say(">"),
             .ended = say("-"),
             .cancelled = say("x"),
             .swallow = swallow,
             .first = first});
  }
};

class Touches : public testing::Test {
 protected:
  template <class... A>
  Pad* pad(Node* in, int level, A... a) {
    auto made = make<Pad>(a...);
    made->touchLevel(level);
    return in->add(made);
  }
  std::string press(int id = 0) {
    t.press({50, 50}, id);
    t.step();
    return flush();
  }
  void pause() { t.step(30); }  // a tap at once on the same spot would count as a double click
  std::string release(int id = 0) {
    t.release(id);
    t.step();
    return flush();
  }
  TestApp t;
};

TEST_F(Touches, LowerLevelsHearFirstAndEqualsInOrderOfEntering) {
  page()->add<Pad>("page");
  pad(page(), 0, "layer");
  Pad* popup = pad(page(), -14, "popup");
  popup->add<Pad>("child");
  Pad* button = pad(popup, -16, "button");
  EXPECT_EQ(press(), "button+ popup+ child+ layer+ page+ ");
  release();
  popup->touchLevel(-14);  // registers anew, with all nodes that take their level from it
  pad(page(), -14, "late");
  button->touchLevel(2);
  EXPECT_EQ(press(), "popup+ child+ late+ layer+ page+ button+ ");
  EXPECT_EQ(release(), "popup- child- late- layer- page- button- ");
}

TEST_F(Touches, ASwallowerKeepsWhatItClaims) {
  bool claims = true;
  page()->add<Pad>("behind");
  Node* front = page()->add<Node>();
  front->touchLevel(0);
  front->onTouch({.began = [&](auto&) { return claims; }, .swallow = true});
  EXPECT_EQ(press(), "");
  EXPECT_EQ(release(), "");
  claims = false;
  EXPECT_EQ(press(), "behind+ ");
}

// Two popups: the inner buttons of the lower one have the level of the upper one's shield.
TEST_F(Touches, ANewShieldCoversAllOfItsLevel) {
  auto popup = [&](int level, std::string name) {
    auto made = make<Node>();
    made->touchLevel(level);
    made->add<Pad>(name + "-shield", true, true);
    pad(made.get(), level - 2, name + "-button", true);
    return page()->add(made);
  };
  page()->add<Pad>("page");
  popup(-14, "lower");
  EXPECT_EQ(press(), "lower-button+ ");
  Node* upper = popup(-16, "upper");
  EXPECT_EQ(flush(), "lower-buttonx ");
  release();
  pause();
  upper->children()[1]->visible(false);
  EXPECT_EQ(press(), "upper-shield+ ");
  EXPECT_EQ(release(), "upper-shield- ");
  upper->remove();
  EXPECT_EQ(press(), "lower-button+ ");
}

TEST_F(Touches, AShieldMayBeGivenMoreToHearWhileItEnters) {
  Ref<Node> shield = make<Pad>("shield", true, true);
  page()->onTouch({.began = [](auto&) { return true; },
                   .cancelled =
                       [&](auto&) {
                         for (int i = 0; i < 9; ++i) shield->hearKeys([](int, bool) { heard += "k"; });
                       }});
  page()->add<Pad>("behind");
  press();
  page()->add(shield);
  EXPECT_EQ(flush(), "behindx ");
  release();
  pause();
  EXPECT_EQ(press(), "shield+ ");
  t.key(59, true);
  t.step();
  EXPECT_EQ(flush(), "kkkkkkkkk");
}

TEST_F(Touches, APressEndsWithWhatItOpens) {
  const std::function<void()> openings[] = {[&] { pad(page(), -14, "shield", true, true); }, [&] { showPage(make<Node>()); }};
  for (auto& open : openings) {
    showPage(make<Node>());
    pause();
    page()->onTouch({.began = [&](auto&) { return open(), true; },
                     .ended = [](auto&) { heard += "ended"; },
                     .cancelled = [](const Touch& t) { heard += "cancelled" + std::to_string(int(t.at.x)); }});
    page()->add<Pad>("behind");
    EXPECT_EQ(press(), "cancelled50");
    EXPECT_EQ(release(), "");
  }
}

TEST_F(Touches, ADoubleClickEndsOnTheScreenWhereItBegan) {
  auto tap = [&](Vec2 at = {50, 50}) {
    t.press(at);
    t.step(5);
    t.release();
    t.step(5);
    return flush();
  };
  page()->add<Pad>("page");
  EXPECT_EQ(tap(), "page+ page- ");
  Node* popup = pad(page(), -14, "shield", true, true);
  Pad* button = pad(popup, -16, "button", true);
  EXPECT_EQ(tap(), "");
  EXPECT_EQ(tap({90, 50}), "button+ button- ");
  button->remove();
  pad(popup, -16, "redrawn", true);
  EXPECT_EQ(tap({90, 50}), "redrawn+ redrawn- ");
  popup->remove();
  EXPECT_EQ(tap({90, 50}), "");
  EXPECT_EQ(tap({90, 50}), "page+ page- ");  // but the next tap counts

  auto next = make<Node>();
  next->add<Pad>("next");
  showPage(next);
  t.step(1, 2);  // it took long to build
  EXPECT_EQ(tap({90, 50}), "");
  pause();
  EXPECT_EQ(tap({90, 50}), "next+ next- ");
}

TEST_F(Touches, FingersGoTheirOwnWays) {
  std::vector<Touch> seen;
  page()->onTouch({.began = [&](const Touch& touch) { return touch.start.x < 100; },
                   .moved = [&](const Touch& touch) { seen.push_back(touch); },
                   .ended = [&](const Touch& touch) { seen.push_back(touch); }});
  t.press({10, 10}, 0);
  t.press({200, 10}, 1);
  t.press({20, 10}, 2);
  t.drag({11, 12}, 0);
  t.drag({201, 12}, 1);
  t.drag({21, 12}, 2);
  t.drag({13, 14}, 0);
  t.release(2);
  t.step();
  ASSERT_EQ(seen.size(), 4u);
  EXPECT_EQ(seen[1].id, 2);
  EXPECT_EQ(seen[2].start, (Vec2{10, 10}));
  EXPECT_EQ(seen[2].before, (Vec2{11, 12}));
  EXPECT_EQ(seen[2].at, (Vec2{13, 14}));
  EXPECT_EQ(seen[3].id, 2);
}

TEST_F(Touches, ReachOnlyWhatIsShown) {
  Node* group = page()->add<Node>();
  group->add<Pad>("a");
  Ref<Node> kept(group->add<Pad>("b"));
  EXPECT_EQ(press(), "a+ b+ ");
  group->visible(false);
  t.step();
  EXPECT_EQ(flush(), "ax bx ");
  release();
  EXPECT_EQ(press(), "");
  release();
  group->visible(true);
  kept->remove();
  EXPECT_EQ(press(), "a+ ");
  release();
  group->add(kept);
  EXPECT_EQ(press(), "a+ b+ ");
  kept->remove();  // it gets no event any more
  EXPECT_EQ(release(), "a- ");
}

TEST_F(Touches, ReachNothingThatIsClippedAway) {
  auto window = make<Sprite>();
  window->region({0, 0, 100, 100});
  auto* clip = page()->add<Clip>({.at = {50, 50}}, window);
  clip->add<Node>()->add<Pad>("row");
  clip->deadBands(20, 10);
  struct {
    Vec2 at;
    bool heard;
  } cases[] = {{{50, 50}, true}, {{50, 101}, false}, {{50, 85}, false}, {{50, 5}, false}, {{50, 15}, true}, {{-1, 50}, false}};
  for (auto& c : cases) {
    t.press(c.at);
    t.step();
    EXPECT_EQ(flush(), c.heard ? "row+ " : "") << c.at.x << ", " << c.at.y;
    release();
  }
}

TEST_F(Touches, GoOnWhenTheirNodeIsMoved) {
  Pad* card = page()->add<Pad>("card");
  Node* hand = page()->add<Node>();
  press();
  hand->add(card->take());
  card->touchLevel(-5);
  t.drag({60, 60});
  t.step();
  EXPECT_EQ(flush(), "card> ");
  EXPECT_EQ(release(), "card- ");
}

TEST_F(Touches, ASlidingListDropsThePressesOfItsRows) {
  Pad* list = page()->add<Pad>("list");
  Node* content = list->add<Node>();
  content->add<Pad>("row")->add<Pad>("button");
  page()->add<Pad>("other");
  EXPECT_EQ(press(), "list+ row+ button+ other+ ");
  content->dropTouches();
  EXPECT_EQ(flush(), "rowx buttonx ");
  EXPECT_EQ(release(), "list- other- ");
}

TEST_F(Touches, EndWithTheirPageAndWaitForTheNext) {
  overlay()->add<Pad>("corner");
  page()->add<Pad>("old");
  EXPECT_EQ(press(), "corner+ old+ ");
  auto next = make<Node>();
  next->add<Pad>("new");
  showPage(next, 0.1f);
  EXPECT_EQ(flush(), "cornerx oldx ");
  t.step(2);
  EXPECT_EQ(press(1), "");
  EXPECT_EQ(release(), "");
  pause();
  EXPECT_EQ(release(1), "");  // pressed too early
  EXPECT_EQ(press(), "corner+ new+ ");
}

TEST_F(Touches, WithoutACancelHandlerADragEnds) {
  page()->onTouch({.began = [](auto&) { return true; }, .ended = [](auto&) { heard += "ended"; }});
  press();
  t.cancelTouches();
  t.step();
  EXPECT_EQ(flush(), "ended");
}

TEST_F(Touches, TellWhoeverWaitsForAnySign) {
  onAnyTouch([] { heard += "any "; });
  page()->add<Pad>("pad");
  page()->add<Node>()->hearWheel([](float amount, Vec2 at) { heard += "wheel" + std::to_string(int(amount + at.x)) + " "; });
  page()->hearTilt([](float x, float, float) { heard += "tilt" + std::to_string(int(x)) + " "; });
  EXPECT_EQ(press(), "any pad+ ");
  t.wheel(2, {3, 0});
  t.tilt(1, 0, 0);
  t.step();
  EXPECT_EQ(flush(), "wheel5 tilt1 ");
}

struct Field : TextClient {
  void insert(std::string_view utf8) override { heard += utf8; }
  void backspace() override { heard += "<"; }
  void control(int key) override { heard += "[" + std::to_string(key) + "]"; }
  void attached() override { heard += "("; }
  void detached() override { heard += ")"; }
};

TEST_F(Touches, KeysGoToTheEditedTextAlone) {
  page()->hearKeys([](int code, bool down) { heard += std::to_string(code) + (down ? "v " : "^ "); });
  t.key(59, true);
  t.step();
  EXPECT_EQ(flush(), "59v ");
  {
    Field field, other;
    attachKeyboard(&field);
    attachKeyboard(&other);
    EXPECT_EQ(flush(), "()(");
    t.type("é");
    t.key(7, true);
    for (bool down : {true, true, false, true}) t.key(164, down);  // held, it ends only one line
    t.key(26, true);
    t.key(6, true);
    t.key(59, false);
    t.step();
    EXPECT_EQ(flush(), "é<\n\n[26]6v 59^ ");
  }
  t.type("nobody");
  t.key(127, true);
  t.key(127, true);  // repeats itself while it is held
  t.key(127, false);
  t.step();
  EXPECT_EQ(flush(), "127v 127^ ");
}

}  // namespace
