#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/Audio.h"
#include "engine/Canvas.h"
#include "engine/Clip.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "engine/Shapes.h"
#include "engine/Testing.h"

using namespace engine;

namespace {

// Does anything to anyone at any time, also from within every callback; the sanitizers look on.
int mischief = 0;  // left in this frame
std::vector<Ref<Node>> kept;
void act();

Vec2 somewhere(int range) { return {float(roll(range)), float(roll(range))}; }
float moment() { return float(roll(10)) * .1f; }

Node* anyone() {
  Node* n = roll(12) ? page() : overlay();
  while (!n->children().empty() && roll(4)) n = pick(n->children(), n);
  return n;
}

struct Wild : Node {
  Wild() { updates(roll(2)); }
  void update(float) override { sometimes(); }
  void onEnter() override { sometimes(); }
  void onEntered() override { sometimes(); }
  void onLeaving() override { sometimes(); }
  void onExit() override { sometimes(); }
  static void sometimes() {
    if (!roll(6)) act();
  }
};

Ref<Node> anything() {
  switch (roll(9)) {
    case 0:
      return make<Label>("Ab مجم 12", TextStyle{.size = float(roll(60)), .box = somewhere(100), .shrink = true});
    case 1:
    case 2: {
      auto shape = make<Sprite>("button/green-150x50.png");
      shape->turn(float(roll(3)) * 30);
      return roll(2) ? Ref<Node>(make<Clip>(shape)) : shape;
    }
    case 3:
      return make<Canvas>(roll(300), roll(300));
    case 4: {
      auto shapes = make<Shapes>();
      shapes->segment({}, somewhere(90), 3, {1, 2, 3, 99});
      return shapes;
    }
    case 5:
      return make<Box>(Color{200, 0, 0, uint8_t(roll(256))}, somewhere(400));
    case 6: {
      auto sparks = make<Particles>("firework.plist");
      sparks->start();
      sparks->removeWhenDone();
      return sparks;
    }
    default:
      return make<Wild>();
  }
}

Action plan(int depth = 0) {
  switch (roll(depth > 3 ? 8 : 13)) {
    case 0:
      return moveTo(somewhere(700), moment(), ease::elasticOut(.5f));
    case 1:
      return moveBy(somewhere(90), moment());
    case 2:
      return fadeTo(roll(256), moment());
    case 3:
      return blink(roll(5), moment());
    case 4:
      return shake({9, 9}, moment());
    case 5:
      return call(act);
    case 6:
      return removeSelf();
    case 7:
      return delay(moment());
    case 8:
      return sequence(plan(depth + 1), plan(depth + 1), plan(depth + 1));
    case 9:
      return together(plan(depth + 1), plan(depth + 1));
    case 10:
      return repeat(roll(5), plan(depth + 1));
    case 11:
      return eased(ease::backIn, plan(depth + 1));
    default:
      return forever(plan(depth + 1));
  }
}

void listen(Node* n) {
  auto hear = [](const Touch&) { act(); };
  n->onTouch({.began = [=](const Touch& t) { return hear(t), roll(2); },
              .moved = hear,
              .ended = hear,
              .cancelled = hear,
              .swallow = !roll(3),
              .first = !roll(6)});
  n->hearKeys([](int, bool) { act(); });
}

void bringBack(Node* to) {
  if (kept.empty()) return;
  const Ref<Node> n = pick(kept, {});
  for (Node* above = to; above; above = above->parent())
    if (above == n.get()) return;
  to->add(n);
}

void act() {
  if (--mischief < 0 || !page() || !overlay()) return;
  Node* n = anyone();
  const std::function<void()> pranks[] = {
      [&] { n->add(anything(), {.at = somewhere(300), .z = roll(5) - 2, .hidden = !roll(9)}); },
      [&] { n->add(anything(), {.at = somewhere(300)})->run(plan(), roll(4)); },
      [&] { kept.emplace_back(n->add(anything())); },
      [&] { n->remove(); },
      [&] { n->removeChildren(); },
      [&] { n->parent() ? kept.push_back(n->take()) : showPage(make<Wild>(), float(roll(2)) * .1f); },
      [&] { bringBack(n); },
      [&] { roll(2) ? n->stopTag(roll(4)) : n->stopActions(); },
      [&] { after(n->alive, moment(), act); },
      [&] { every(n->alive, moment(), act); },
      [&] { post(guard(n->alive, act)); },
      [&] { listen(n); },
      [&] { n->touchLevel(roll(9) - 5); },
      [&] { n->dropTouches(); },
      [&] { n->visible(roll(3)); },
      [&] {
        n->scale(somewhere(4) - Vec2{1, 1});
      },
      [&] { n->leanBack(float(roll(180) - 90)); },
      [&] { play("kick1.wav", {.ended = act}); },
      [&] {
        if (auto* canvas = dynamic_cast<Canvas*>(n)) canvas->draw(*anything());
        if (auto* label = dynamic_cast<Label*>(n)) label->letterColor(roll(9) - 3, roll(20) - 5, {}), label->caret(roll(20) - 4);
      },
  };
  pranks[roll(int(std::size(pranks)))]();
}

// MONKEYS=500 in the environment lets as many play.
TEST(Monkeys, BreakNothing) {
  const char* wanted = std::getenv("MONKEYS");
  for (uint32_t seed = 1; seed <= uint32_t(wanted ? std::atoi(wanted) : 5); ++seed) {
    TestApp t({.seed = seed});
    searchPaths({"", "texture", "audio", "particle"});
    pictureScale(2);
    for (int frame = 0; frame < 300; ++frame) {
      mischief = 60;
      for (int i = roll(4); i > 0; --i) act();
      if (!roll(3)) t.press(somewhere(600), roll(3));
      if (!roll(2)) t.drag(somewhere(600), roll(3));
      if (!roll(3)) t.release(roll(3));
      if (!roll(9)) t.key(roll(3), roll(2));
      if (!roll(90)) t.background(), t.step(), t.foreground();
      t.step(1, roll(20) ? 1 / 60.f : 1);
      if (!roll(25)) t.pixel({5, 5});
      if (kept.size() > 20) kept.clear();
    }
    kept.clear();
  }
}

}  // namespace
