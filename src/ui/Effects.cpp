#include "Effects.h"

#include <algorithm>
#include <vector>

#include "core/AudioManager.h"
#include "engine/Random.h"

using namespace engine;

namespace {

enum Kind { ScaleEffect = 0x0fe0, OpacityEffect, TintEffect };

// The scale that a node had before its effect, because a second effect must not take a half-changed scale for the full one.
struct Resting {
  Weak<Node> node;
  Vec2 scale;
  ActionId effect;
};
std::vector<Resting> resting;

template <class Plan>
void runScale(Node* n, Plan plan) {
  std::erase_if(resting, [](const Resting& r) { return !r.node || !r.node->running(r.effect); });
  auto known = std::find_if(resting.begin(), resting.end(), [&](const Resting& r) { return r.node.get() == n; });
  const Vec2 full = known == resting.end() ? n->scale() : known->scale;
  if (known != resting.end()) resting.erase(known);
  n->stopTag(ScaleEffect);
  n->visible(true);
  resting.push_back({n, full, n->run(plan(full), ScaleEffect)});
}

}  // namespace

namespace fx {

void popIn(Node* n, float over) {
  runScale(n, [&](Vec2 full) {
    n->scale(0);
    return over == 1 ? scaleTo(full, .1f) : sequence(scaleTo(full * over, .1f), scaleTo(full, .1f));
  });
}

void jump(Node* n, float to) {
  runScale(n, [&](Vec2 full) {
    n->scale(full * to);
    return scaleTo(full, .25f, ease::out(2));
  });
}

void throb(Node* n, float low, float high, float s) {
  runScale(n, [&](Vec2 full) { return forever(sequence(scaleTo(full * high, s), scaleTo(full * low, s))); });
}

void pulse(Node* n, int low, int high, float s) {
  n->stopTag(OpacityEffect);
  n->visible(true);
  n->run(forever(sequence(fadeTo(high, s), fadeTo(low, s))), OpacityEffect);
}

void glow(Node* n, int grey, float s) {
  const auto dark = Color{uint8_t(grey), uint8_t(grey), uint8_t(grey)};
  n->stopTag(TintEffect);
  n->visible(true);
  n->run(forever(sequence(tintTo(dark, s), tintTo(Color{}, s))), TintEffect);
}

void refuse(Node* n) {
  sound("wrong.wav");
  n->stopTag(OpacityEffect);
  n->run(blink(2, .4f), OpacityEffect);
}

void unfold(Node* row, int i) {
  runScale(row, [&](Vec2 full) {
    row->scale(Vec2{0, full.y});
    return sequence(delay(.05f * float(i)), scaleTo(full, .15f, ease::sineIn));
  });
}

Node* rays(Node* in, float wait) {
  auto* wheel = in->add<Node>({.z = -10, .scale = 3.5f});
  wheel->turn(float(roll(360)));
  for (int i = 0; i < 4; ++i) {
    auto* ray = wheel->add<Sprite>({.anchor = corner::left, .height = 150_u}, "popup/searchmatch/goldFlare.png");
    ray->turn(90.f * float(i));
    ray->opacity(0);
    ray->run(sequence(delay(wait), fadeTo(200, 1)));
  }
  wheel->run(forever(turnBy(roll(2) ? 360 : -360, 12)));
  return wheel;
}

void sparkle(Sprite* on, float size, Sparkle how) {
  auto* glint = on->parent()->add<Sprite>({.z = on->z() + 1, .height = size}, "page/purchase/shine.png");
  glint->opacity(0);
  auto appear = [glint, how, box = on->box()] {
    glint->pos({box.x + box.w * (how.area.x + how.area.w * random01()), box.y + box.h * (how.area.y + how.area.h * random01())});
    glint->turn(float(roll(360)));
    glint->run(together(fadeTo(how.opacity, .25f), turnBy(roll(2) ? 100 : -100, 1)));
  };
  glint->run(forever(sequence(delay(how.pause + .1f * float(roll(15))), call(appear), delay(.5f), fadeTo(0, .5f))));
}

}  // namespace fx
