#include "Action.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Random.h"
#include "engine/loop/ActionRunner.h"
#include "engine/loop/FrameSteps.h"

namespace engine {

namespace {

template <class Self, class Base = ActionSpec>
struct Kind : Base {
  using Base::Base;
  std::unique_ptr<ActionSpec> copy() const override { return std::make_unique<Self>(static_cast<const Self&>(*this)); }
};

// ---- Actions that take time

struct Timed : ActionSpec {
  explicit Timed(float s, Curve c = {}) : length(s > 0 ? s : 0), curve(std::move(c)) {}
  void ease(const Curve& c) override { curve = c; }
  void begin(Node& n) override {
    passed = 0;
    start(n);
  }
  std::optional<double> step(Node& n, double dt) override {
    passed += dt;
    if (passed < length - frameRounding) {
      const float t = std::max(0.f, float(passed / length));
      show(n, curve ? curve(t) : t);
      return {};
    }
    finish(n);
    return passed - length;
  }
  virtual void start(Node&) {}
  virtual void show(Node&, float /*t*/) {}
  virtual void finish(Node& n) { show(n, 1); }

  double length, passed = 0;
  Curve curve;
};

struct Delay : Kind<Delay, Timed> {
  using Kind::Kind;
};

struct Tween : Kind<Tween, Timed> {
  Tween(float from, float to, float s, std::function<void(float)> fn, Curve c)
      : Kind(s, std::move(c)), from(from), to(to), fn(std::move(fn)) {}
  void show(Node&, float t) override { fn(from + (to - from) * t); }
  void finish(Node&) override { fn(to); }
  float from, to;
  std::function<void(float)> fn;
};

Vec2 mix(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
float mix(float a, float b, float t) { return a + (b - a) * t; }
Color mix(Color a, Color b, float t) {
  const auto one = [t](uint8_t a, uint8_t b) { return uint8_t(std::clamp(mix(a, b, t), 0.f, 255.f)); };
  return {one(a.r, b.r), one(a.g, b.g), one(a.b, b.b), one(a.a, b.a)};
}

template <class V>
struct Property {
  V (*get)(const Node&);
  void (*set)(Node&, V);
};
constexpr Property<Vec2> place{[](const Node& n) { return n.pos(); }, [](Node& n, Vec2 v) { n.pos(v); }};
constexpr Property<Vec2> scale{[](const Node& n) { return n.scale(); }, [](Node& n, Vec2 v) { n.scale(v); }};
constexpr Property<float> angle{[](const Node& n) { return n.turn(); }, [](Node& n, float v) { n.turn(v); }};
constexpr Property<float> opacity{[](const Node& n) { return float(n.opacity()); }, [](Node& n, float v) { n.opacity(int(v)); }};
constexpr Property<Color> tint{[](const Node& n) { return n.tint(); }, [](Node& n, Color v) { n.tint(v); }};

template <class V>
struct SetTo : Kind<SetTo<V>, Timed> {
  SetTo(Property<V> what, V to, float s, Curve c) : SetTo::Kind(s, std::move(c)), what(what), to(to) {}
  void start(Node& n) override { from = what.get(n); }
  void show(Node& n, float t) override { what.set(n, mix(from, to, t)); }
  void finish(Node& n) override { what.set(n, to); }
  Property<V> what;
  V from{}, to;
};

// Adds to whatever else moves the node meanwhile, and is exact if nothing does.
template <class V>
struct Add : Kind<Add<V>, Timed> {
  Add(Property<V> what, V by, float s, Curve c) : Add::Kind(s, std::move(c)), what(what), by(by) {}
  void start(Node& n) override {
    from = what.get(n);
    if constexpr (std::is_same_v<V, float>) {  // a large angle would lose small steps to rounding
      if (std::abs(from) > 36000) {
        from = std::fmod(from, 360.f);
        what.set(n, from);
      }
    }
    last = from;
  }
  void show(Node& n, float t) override {
    if (const V now = what.get(n); now != last) from += now - last;
    last = from + by * t;
    what.set(n, last);
  }
  Property<V> what;
  V by, from{}, last{};
};

struct ScaleBy : Kind<ScaleBy, SetTo<Vec2>> {
  ScaleBy(float k, float s, Curve c) : Kind(scale, Vec2{}, s, std::move(c)), by(k) {}
  void start(Node& n) override {
    SetTo::start(n);
    to = from * by;
  }
  float by;
};

struct Bezier : Kind<Bezier, Timed> {
  Bezier(Vec2 c1, Vec2 c2, Vec2 end, float s, Curve c) : Kind(s, std::move(c)), c1(c1), c2(c2), end(end) {}
  void start(Node& n) override { from = n.pos(); }
  void show(Node& n, float t) override {
    const float u = 1 - t;
    n.pos(u * u * u * from + 3 * u * u * t * c1 + 3 * u * t * t * c2 + t * t * t * end);
  }
  Vec2 c1, c2, end, from{};
};

struct Blink : Kind<Blink, Timed> {
  Blink(int times, float s) : Kind(s), times(times) {}
  void show(Node& n, float t) override { n.visible(std::fmod(t * float(times), 1.f) >= .5f); }
  void finish(Node& n) override { n.visible(true); }
  void stop(Node& n) override { n.visible(true); }
  int times;
};

struct Shake : Kind<Shake, Timed> {
  Shake(Vec2 strength, float s) : Kind(s), strength(strength) {}
  void show(Node& n, float) override {
    const float x = 2 * random01() - 1, y = 2 * random01() - 1;
    ActionRunner::get().jolt(n, strength * Vec2{x, y});
  }
  void finish(Node&) override {}
  void stop(Node& n) override { ActionRunner::get().calm(n); }
  Vec2 strength;
};

// ---- Actions that call a function

struct Call : Kind<Call> {
  explicit Call(std::function<void(Node&)> fn) : fn(std::move(fn)) {}
  std::optional<double> step(Node& n, double dt) override {
    fn(n);
    return dt;
  }
  std::function<void(Node&)> fn;
};

struct EachFrame : Kind<EachFrame> {
  explicit EachFrame(std::function<void(float)> fn) : fn(std::move(fn)) {}
  std::optional<double> step(Node&, double dt) override {
    fn(float(dt));
    return {};
  }
  std::function<void(float)> fn;
};

// ---- Groups. A callback may stop the very group that it belongs to.

struct Part {
  explicit Part(const Action& a) : spec(ActionSpec::copyOf(a)) {}
  Part(const Part& o) : spec(o.spec->copy()) {}

  std::optional<double> step(Node& n, double dt) {
    if (!std::exchange(running, true)) spec->begin(n);
    const auto left = spec->step(n, dt);
    running = !left;
    return left;
  }
  std::unique_ptr<ActionSpec> spec;
  bool running = false;
};

struct Group : ActionSpec {
  explicit Group(const std::vector<Action>& list) : parts(list.begin(), list.end()) {}
  void ease(const Curve& c) override {
    for (Part& p : parts) p.spec->ease(c);
  }
  void stop(Node& n) override {
    stopped = true;
    for (Part& p : parts)
      if (p.running) p.spec->stop(n);
  }
  std::vector<Part> parts;
  bool stopped = false;
};

struct Sequence : Kind<Sequence, Group> {
  using Kind::Kind;
  void begin(Node&) override { at = 0; }
  std::optional<double> step(Node& n, double dt) override {
    for (; at < parts.size(); ++at) {
      const auto left = parts[at].step(n, dt);
      if (stopped || !left) return {};
      dt = *left;
    }
    return dt;
  }
  size_t at = 0;
};

struct Together : Kind<Together, Group> {
  using Kind::Kind;
  void begin(Node&) override { ended.assign(parts.size(), false); }
  std::optional<double> step(Node& n, double dt) override {
    double least = dt;
    for (size_t i = 0; i < parts.size(); ++i) {
      if (ended[i]) continue;
      const auto left = parts[i].step(n, dt);
      if (stopped) return {};
      ended[i] = left.has_value();
      if (left) least = std::min(least, *left);
    }
    return std::ranges::count(ended, false) ? std::nullopt : std::optional(least);
  }
  std::vector<bool> ended{};
};

struct Repeat : Kind<Repeat, Group> {
  Repeat(int times, const Action& a) : Kind({a}), times(times) {}
  void begin(Node&) override { round = 0; }
  std::optional<double> step(Node& n, double dt) override {
    while (round < times) {
      const bool fresh = !parts[0].running;
      const auto left = parts[0].step(n, dt);
      if (stopped || !left) return {};
      if (times != endless)
        ++round;
      else if (fresh && dt - *left < frameRounding)
        return {};  // a cycle without length runs once a frame
      dt = *left;
    }
    return dt;
  }
  static constexpr int endless = std::numeric_limits<int>::max();
  int times, round = 0;
};

template <class T, class... A>
Action planned(A&&... a) {
  return ActionSpec::action(std::make_shared<T>(std::forward<A>(a)...));
}

}  // namespace

Action ActionSpec::action(std::shared_ptr<const ActionSpec> spec) {
  Action a;
  a.spec = std::move(spec);
  return a;
}

std::unique_ptr<ActionSpec> ActionSpec::copyOf(const Action& a) { return a.spec ? a.spec->copy() : std::make_unique<Delay>(0.f); }

Action delay(float s) { return planned<Delay>(s); }
Action call(std::function<void()> fn) {
  return planned<Call>([fn = std::move(fn)](Node&) {
    if (fn) fn();
  });
}
Action eachFrame(std::function<void(float dt)> fn) { return planned<EachFrame>(std::move(fn)); }
Action tween(float from, float to, float s, std::function<void(float)> fn, Curve c) {
  return planned<Tween>(from, to, s, std::move(fn), std::move(c));
}
Action moveTo(Vec2 p, float s, Curve c) { return planned<SetTo<Vec2>>(place, p, s, std::move(c)); }
Action moveBy(Vec2 d, float s, Curve c) { return planned<Add<Vec2>>(place, d, s, std::move(c)); }
Action bezierTo(Vec2 c1, Vec2 c2, Vec2 end, float s, Curve c) { return planned<Bezier>(c1, c2, end, s, std::move(c)); }
Action scaleTo(float k, float s, Curve c) { return scaleTo(Vec2{k, k}, s, std::move(c)); }
Action scaleTo(Vec2 k, float s, Curve c) { return planned<SetTo<Vec2>>(scale, k, s, std::move(c)); }
Action scaleBy(float k, float s, Curve c) { return planned<ScaleBy>(k, s, std::move(c)); }
Action tintTo(Color t, float s, Curve c) { return planned<SetTo<Color>>(tint, t, s, std::move(c)); }
Action turnTo(float deg, float s, Curve c) { return planned<SetTo<float>>(angle, deg, s, std::move(c)); }
Action turnBy(float deg, float s, Curve c) { return planned<Add<float>>(angle, deg, s, std::move(c)); }
Action fadeTo(int o, float s, Curve c) { return planned<SetTo<float>>(opacity, float(o), s, std::move(c)); }
Action blink(int times, float s) { return planned<Blink>(times, s); }
Action shake(Vec2 strength, float s) { return planned<Shake>(strength, s); }
Action removeSelf() {
  return planned<Call>([](Node& n) { n.remove(); });
}
Action repeat(int times, Action a) { return planned<Repeat>(times, a); }
Action forever(Action a) { return planned<Repeat>(Repeat::endless, a); }
Action sequence(std::vector<Action> list) { return planned<Sequence>(list); }
Action together(std::vector<Action> list) { return planned<Together>(list); }

Action eased(Curve c, Action group) {
  std::shared_ptr<ActionSpec> spec = ActionSpec::copyOf(group);
  spec->ease(c);
  return ActionSpec::action(std::move(spec));
}

}  // namespace engine
