#include "Heard.h"
#include "engine/loop/Loop.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Sprite.h"
#include "engine/Testing.h"

using namespace engine;

namespace {

struct Teller : Node {
  explicit Teller(std::string name) { this->name(std::move(name)); }
  void say(const char* what) { heard += name() + what + " "; }
  void onEnter() override { say("+"); }
  void onEntered() override { say("!"); }
  void onLeaving() override { say("?"); }
  void onExit() override { say("-"); }
};

struct TellingApp : App {
  bool onStart() override {
    showPage(make<Teller>("a"));
    return true;
  }
  void onBackground() override { heard += "background "; }
  void onForeground() override { heard += "foreground "; }
};

class Frame : public testing::Test {
 protected:
  TellingApp app;
  TestApp t{app};
  std::string begun = flush();
};

TEST_F(Frame, PagesChangeCompletelyOneAfterTheOther) {
  EXPECT_EQ(begun, "a+ a! ");
  page()->add<Teller>("b")->add<Teller>("c");
  EXPECT_EQ(flush(), "b+ b! c+ c! ");
  auto next = make<Teller>("x");
  next->add<Teller>("y");
  Node* old = page();
  Weak<Node> child(old->children()[0]);
  showPage(next);
  EXPECT_EQ(page(), next.get());
  EXPECT_FALSE(child);
  EXPECT_EQ(flush(), "");
  t.step();
  EXPECT_EQ(flush(), "a? b? c? a- b- c- x+ y+ x! y! ");
}

TEST_F(Frame, TheGoingPageStandsStill) {
  struct Busy : Teller {
    Busy() : Teller("busy") {
      updates(true);
      run(forever(call([] { heard += "action "; })));
      every(alive, 0, [] { heard += "timer "; });
    }
    void update(float) override { heard += "update "; }
  };
  page()->add<Busy>();
  t.step(2);
  flush();
  post([] { showPage(make<Node>()); });
  t.step();
  EXPECT_EQ(flush(), "a? busy? a- busy- ");
}

TEST_F(Frame, AFadeComesBeforeTheLastHook) {
  showPage(make<Teller>("b"), 0.2f);
  t.step();
  EXPECT_EQ(flush(), "a? a- b+ ");
  page()->add<Teller>("c");
  EXPECT_EQ(flush(), "c+ ");
  t.step(1, 1);  // what the page took to be built
  t.step(11);
  EXPECT_EQ(flush(), "");
  t.step(2);
  EXPECT_EQ(flush(), "b! c! ");
}

TEST_F(Frame, APageMayGoBeforeItsFadeIsOver) {
  showPage(make<Teller>("b"), 0.2f);
  t.step(4);
  t.pixel({});
  flush();
  showPage(make<Teller>("c"), 0.2f);
  t.background();
  t.foreground();
  flush();
  t.step(5);
  EXPECT_EQ(flush(), "b? b- c+ ");
  page()->onTouch({.began = [](auto&) { return heard += "touched ", true; }});
  t.press({5, 5});
  t.step(10);
  EXPECT_EQ(flush(), "c! ");
  t.press({5, 5});
  t.step();
  EXPECT_EQ(flush(), "touched ");
}

TEST_F(Frame, TheOldPageThinsOutOverTheNewOne) {
  auto show = [&](Color c, float fade) {
    auto next = make<Node>();
    next->add<Box>(c, frame());
    showPage(next, fade);
    t.step(2);
  };
  show({200, 0, 0}, 0);
  EXPECT_EQ(t.pixel({640, 360}), (Color{200, 0, 0}));
  show({0, 0, 200}, 0.5f);
  t.step(1, 0.25f);
  const Color half = t.pixel({640, 360});
  EXPECT_NEAR(half.r, 100, 3);
  EXPECT_NEAR(half.b, 100, 3);
  t.step(1, 0.3f);
  EXPECT_EQ(t.pixel({640, 360}), (Color{0, 0, 200}));
}

TEST_F(Frame, APageMaySendForTheNextAtOnce) {
  struct Detour : Teller {
    Detour() : Teller("detour") {}
    void onEnter() override {
      Teller::onEnter();
      showPage(make<Teller>("b"));
    }
  };
  showPage(make<Teller>("never"));
  showPage(make<Detour>());
  t.step();
  EXPECT_EQ(flush(), "a? a- detour+ detour? detour- b+ b! ");
}

TEST_F(Frame, HasItsOrder) {
  struct Last : Node {
    Last() { updates(true); }
    void update(float) override {
      heard += "update ";
      updates(false);
      showPage(make<Teller>("b"));
      post([] { heard += "next"; });
    }
  };
  page()->run(call([] { heard += "action "; }));
  page()->add<Last>();
  after(page()->alive, 0, [] { heard += "timer "; });
  page()->hearKeys([](int, bool down) { heard += down ? "key " : "up "; });
  t.key(6, true);
  post([] {
    heard += "post ";
    post([] { heard += "later "; });
  });
  post([] { heard += "second "; });
  t.step();
  EXPECT_EQ(flush(), "post second key timer action update up a? a- b+ b! ");
  t.step();
  EXPECT_EQ(flush(), "later next");
}

TEST_F(Frame, StandsStillInTheBackground) {
  page()->onTouch({.began = [](auto&) { return true; }, .cancelled = [](auto&) { heard += "cancelled "; }});
  page()->hearKeys([](int, bool down) { heard += down ? "down " : "up "; });
  every(page()->alive, 0, [] { heard += "timer "; });
  t.press({5, 5});
  t.key(59, true);
  t.step();
  EXPECT_EQ(flush(), "down timer ");
  t.background();
  EXPECT_EQ(flush(), "cancelled up background ");
  post([] { heard += "first "; });
  post([] { heard += "second "; });
  t.press({5, 5});
  t.step(10);
  EXPECT_EQ(flush(), "");
  t.foreground();
  t.step();
  EXPECT_EQ(flush(), "foreground first second timer ");
}

TEST(Program, EndsWhenAskedForASizeItDoesNotKnow) { EXPECT_DEATH(frame(), "before the program runs"); }

TEST(Program, QuitsWithAWordAndWithoutDestructors) {
  struct Polite : App {
    ~Polite() override { std::fputs("destroyed", stderr); }
    bool onStart() override { return true; }
    void onQuit() override {
      std::fputs("goodbye", stderr);
      quit(4);  // doesn't call `onQuit` again
    }
  };
  EXPECT_EXIT(
      {
        static Polite app;
        Loop::get().start(app, {320, 240});
        quit(3);
      },
      testing::ExitedWithCode(4), testing::StrEq("goodbye"));
}

}  // namespace
