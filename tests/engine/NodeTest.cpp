#include "engine/Node.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/Clip.h"
#include "engine/Clock.h"
#include "engine/Sprite.h"
#include "engine/Testing.h"
#include "engine/draw/Screen.h"

using namespace engine;

namespace {

class NodeTree : public testing::Test {
 protected:
  TestApp t;
};

void expectNear(Vec2 a, Vec2 b) {
  EXPECT_NEAR(a.x, b.x, 1e-3);
  EXPECT_NEAR(a.y, b.y, 1e-3);
}
void expectNear(Rect a, Rect b) {
  expectNear(Vec2{a.x, a.y}, Vec2{b.x, b.y});
  expectNear(Vec2{a.w, a.h}, Vec2{b.w, b.h});
}

Node* sized(Node* in, Vec2 size, Place p = {}) {
  auto node = make<Node>();
  node->size(size);
  return in->add(node, p);
}

TEST(Place, FitsTheContentAndScalesOnTop) {
  struct {
    Place place;
    Vec2 scale;
  } cases[] = {
      {{.width = 50}, {.5f, .5f}},
      {{.height = 100}, {2, 2}},
      {{.width = 50, .height = 100}, {.5f, 2}},
      {{.height = 100, .scale = .5f}, {1, 1}},
      {{.scale = 3}, {3, 3}},
  };
  for (auto& c : cases) {
    auto parent = make<Node>();
    EXPECT_EQ(sized(parent.get(), {100, 50}, c.place)->scale(), c.scale);
  }
  auto parent = make<Node>();
  EXPECT_EQ(parent->add<Node>({.width = 50, .height = 100})->scale(), (Vec2{1, 1})) << "an empty picture keeps its layout";
}

TEST(Node, TurnsClockwiseAboutItsAnchor) {
  auto parent = make<Node>();
  parent->pos({100, 100});
  Node* n = sized(parent.get(), {40, 20}, {.at = {10, 0}, .anchor = corner::center});
  expectNear(n->box(), {-10, -10, 40, 20});
  n->turn(90);
  expectNear(n->box(), {0, -20, 20, 40});
  expectNear(n->toScreen({20, 0}), {110, 80});
  n->scale({-2, 1});
  expectNear(n->box(), {0, -40, 20, 80});
  expectNear(n->toScreen({20, 0}), {110, 140});
  expectNear(n->world().flat({20, 0}), {110, 140});
  expectNear(n->toLocal({110, 140}), {20, 0});
  parent->pos({0, 100});
  expectNear(n->world().flat({20, 0}), {10, 140});
}

TEST(Node, IsNowhereNearAFingerWhenScaledToNothing) {
  auto n = make<Node>();
  n->size({10, 10});
  n->scale(0);
  EXPECT_FALSE((Rect{0, 0, 10, 10}.contains(n->toLocal({0, 0}))));
}

TEST(Node, IgnoresWhatIsNoNumber) {
  auto n = make<Node>();
  n->pos({1, 2});
  n->pos({NAN, 0});
  n->scale(INFINITY);
  n->turn(NAN);
  n->size({INFINITY, 1});
  n->opacity(300);
  EXPECT_EQ(n->pos(), (Vec2{1, 2}));
  EXPECT_EQ(n->scale(), (Vec2{1, 1}));
  EXPECT_EQ(n->turn(), 0);
  EXPECT_EQ(n->size(), Vec2());
  EXPECT_EQ(n->opacity(), 255);
}

TEST(Node, FamilyBoxHoldsWhatIsVisible) {
  auto top = make<Node>();
  top->pos({5, 5});
  sized(top.get(), {10, 10}, {.at = {20, 0}});
  sized(top.get(), {500, 500}, {.hidden = true});
  Node* turned = top->add<Node>({.at = {0, 20}});
  turned->turn(90);
  sized(turned, {10, 2});
  expectNear(top->familyBox(), {5, 5, 30, 20});

  auto window = make<Sprite>();
  window->region({0, 0, 40, 60});
  window->pos({-20, 0});
  sized(top->add<Clip>({}, window), {900, 900});
  expectNear(top->familyBox(), {-35, -25, 70, 60});
}

TEST(Node, CloserToTheViewerIsLargerInALeaningPlane) {
  auto wheel = make<Node>();
  wheel->leanBack(-40);
  Node* cap = wheel->add<Node>({.at = {0, 100}});
  cap->standOut(10);
  const float c = std::cos(40 / 57.29578f), s = std::sin(40 / 57.29578f);
  EXPECT_TRUE(cap->world().tilted);
  expectNear(cap->world().flat({0, 0}), {0, 100 * c + 10 * s});
  EXPECT_NEAR(cap->world().depth({0, 0}), -100 * s + 10 * c, 1e-3);
  expectNear(cap->toScreen({0, 0}), {0, 100});  // touches ignore the lean
}

// What is drawn, in order, by name.
struct Recorder : Renderer {
  void quad(const Node& n, Rect, Rect, const Paint&) override { names += n.name(); }
  std::string names;
};
struct Mark : Node {
  void draw(Renderer& r) override { r.quad(*this, {}, {}, {}); }
};
std::string painted(Node& n) {
  Recorder r;
  paintTree(n, r);
  return r.names;
}

TEST(Node, IsDrawnByDepthThenInOrderOfAdding) {
  auto top = make<Mark>();
  top->name("-");
  Node* a = top->add<Mark>({.name = "a"});
  top->add<Mark>({.z = -1, .name = "b"})->add<Mark>({.name = "c"});
  top->add<Mark>({.name = "d"});
  top->add<Mark>({.z = 2, .name = "e"});
  top->add<Mark>({.z = 1, .name = "f"});
  EXPECT_EQ(painted(*top), "bc-adfe");
  a->z(1);
  EXPECT_EQ(painted(*top), "bc-dafe");
  a->visible(false);
  EXPECT_EQ(painted(*top), "bc-dfe");
}

TEST(Node, IsDrawnAloneAsIfItHadNoParent) {
  auto parent = make<Node>();
  parent->pos({100, 0});
  struct Spot : Node {
    void draw(Renderer&) override { seen = world().flat({}).x; }
    float seen = 0;
  };
  auto* n = parent->add<Spot>({.at = {5, 0}});
  painted(*n);
  EXPECT_EQ(n->seen, 5);
  painted(*parent);
  EXPECT_EQ(n->seen, 105);
}

TEST_F(NodeTree, EndsWhatRunsWhenRemovedAndMayComeBack) {
  int calls = 0;
  Ref<Node> n(page()->add<Node>());
  after(n->alive, 0, [&] { ++calls; });
  Weak<Node> weak(n.get());
  n->remove();
  t.step();
  EXPECT_FALSE(weak);
  page()->add(n);
  after(n->alive, 0, [&] { calls += 10; });
  t.step();
  EXPECT_EQ(calls, 10);
}

TEST_F(NodeTree, MovesOnWithoutEndingAnything) {
  int calls = 0;
  Node* n = page()->add<Node>({.at = {3, 4}});
  after(n->alive, 0, [&] { ++calls; });
  page()->add<Node>()->add(n->take());
  EXPECT_EQ(n->pos(), (Vec2{3, 4}));
  t.step();
  EXPECT_EQ(calls, 1);
}

TEST_F(NodeTree, ShowsNothingThroughAWindowWithoutPicture) {
  auto window = make<Sprite>();
  window->region({0, 0, 100, 100});
  page()->add<Clip>({}, window)->add<Box>(Color{}, Vec2{100, 100});
  EXPECT_EQ(t.pixel({10, 10}), (Color{0, 0, 0}));
}

TEST_F(NodeTree, MayChangePagesWithTheRest) {
  int calls = 0;
  Node* n = page()->add<Node>();
  auto next = make<Node>();
  showPage(next);
  next->add(n->take());
  t.step();
  after(n->alive, 0, [&] { ++calls; });
  t.step();
  EXPECT_EQ(calls, 1);
}

TEST_F(NodeTree, LivesAsLongAsSomebodyHoldsIt) {
  static int living;
  struct Counting : Node {
    Counting() { ++living; }
    ~Counting() override { --living; }
  };
  living = 0;
  auto* parent = page()->add<Counting>();
  Ref<Counting> child(parent->add<Counting>());
  parent->remove();
  EXPECT_EQ(living, 2);  // to the end of the frame
  t.step();
  EXPECT_EQ(living, 1);
  Counting* bare = child.get();
  child = {};
  child = Ref<Counting>(bare);  // taken up again before the frame ends
  t.step();
  EXPECT_EQ(living, 1);
  child = {};
  t.step();
  EXPECT_EQ(living, 0);
}

// In the callback `when`, it removes itself or others, as `whom` says. The address sanitizer looks on.
struct Fragile : Node {
  Fragile(std::string when, int whom) : when_(std::move(when)), whom_(whom) {
    updates(true);
    onTouch({.began = [this](auto&) { return strike("began"), true; },
             .moved = [this](auto&) { strike("moved"); },
             .ended = [this](auto&) { strike("ended"); }});
    hearKeys([this](int, bool down) { strike(down ? "pressed" : "released"); });
    after(alive, 0, [this] { strike("timer"); });
    run(call([this] { strike("action"); }));
    post(guard(alive, [this] { strike("post"); }));
  }
  void update(float) override { strike("update"); }
  void onEnter() override { strike("enter"); }
  void onEntered() override { strike("entered"); }
  void onLeaving() override { strike("leaving"); }
  void onExit() override { strike("exit"); }
  void strike(const std::string& now) {
    if (now != when_) return;
    ++struck;
    Node* above = parent();
    if (whom_ == 0) remove();
    if (whom_ == 1 && above) above->remove();
    if (whom_ == 2 && above) above->removeChildren();
    if (whom_ == 3) showPage(make<Node>());
    if (whom_ == 4 && above && struck == 1) above->add(take());
    name(name() + "still here");
  }
  std::string when_;
  int whom_;
  inline static int struck = 0;
};

TEST_F(NodeTree, MayBeRemovedInEveryCallback) {
  for (const char* when :
       {"enter", "entered", "leaving", "exit", "update", "began", "moved", "ended", "pressed", "released", "timer", "action", "post"}) {
    for (int whom = 0; whom < 5; ++whom) {
      SCOPED_TRACE(when + std::to_string(whom));
      Fragile::struck = 0;
      Node* group = page()->add<Node>();
      group->add<Node>();
      group->add<Fragile>(when, whom)->add<Node>();
      group->add<Node>();
      t.step(20);  // so that it is no double click
      t.press({1, 1});
      t.key(59, true);
      t.step();
      t.drag({2, 2});
      t.release();
      t.key(59, false);
      t.step(2);
      showPage(make<Node>());
      t.step();
      EXPECT_GE(Fragile::struck, 1);
      EXPECT_TRUE(page()->children().empty());
    }
  }
}

}  // namespace
