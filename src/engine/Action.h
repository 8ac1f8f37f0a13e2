// Motions and other plans that a node carries out over time.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "Ease.h"
#include "Types.h"

namespace engine {

using ActionId = uint64_t;  // never used twice; 0 = none

// A plan for a node, run with `Node::run`. A value: copy it, run one on many nodes.
class Action {
  std::shared_ptr<const struct ActionSpec> spec;
  friend struct ActionSpec;
};

// The arguments: what to do, for how many seconds, along which curve.
Action delay(float s);
Action call(std::function<void()> fn);
Action eachFrame(std::function<void(float dt)> fn);  // until stopped
Action tween(float from, float to, float s, std::function<void(float)> fn, Curve c = {});
Action moveTo(Vec2 p, float s, Curve c = {});
Action moveBy(Vec2 d, float s, Curve c = {});
Action bezierTo(Vec2 c1, Vec2 c2, Vec2 end, float s, Curve c = {});
Action scaleTo(float k, float s, Curve c = {});
Action scaleTo(Vec2 k, float s, Curve c = {});
Action scaleBy(float k, float s, Curve c = {});
Action tintTo(Color t, float s, Curve c = {});
Action turnTo(float deg, float s, Curve c = {});  // counts straight to `deg`, which may be the long way round
Action turnBy(float deg, float s, Curve c = {});
Action fadeTo(int opacity, float s, Curve c = {});
Action blink(int times, float s);
Action shake(Vec2 strength, float s);
Action removeSelf();
Action repeat(int times, Action a);
Action forever(Action a);
Action sequence(std::vector<Action> list);
Action together(std::vector<Action> list);
template <class... A>
Action sequence(Action a, A... more) {
  return sequence(std::vector<Action>{a, more...});
}
template <class... A>
Action together(Action a, A... more) {
  return together(std::vector<Action>{a, more...});
}
Action eased(Curve c, Action group);  // the curve for every tween inside

}  // namespace engine
