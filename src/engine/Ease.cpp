#include "Ease.h"

#include <cmath>
#include <numbers>

namespace engine {

float frames(float dt) { return dt > .1f ? 6 : 60 * dt; }

void approach(float& x, float to, float keep, float k) { x += (to - x) * (1 - std::pow(keep, k)); }

float spend(float& pending, float keep, float k) {
  const float share = pending * (1 - std::pow(keep, k));
  pending -= share;
  return share;
}

namespace ease {

constexpr float pi = std::numbers::pi_v<float>;

Curve in(float rate) {
  return [rate](float t) { return std::pow(t, rate); };
}
Curve out(float rate) { return in(1 / rate); }
Curve inOut(float rate) {
  return [rate](float t) { return t < .5f ? std::pow(2 * t, rate) / 2 : 1 - std::pow(2 - 2 * t, rate) / 2; };
}

float sineIn(float t) { return 1 - std::cos(t * pi / 2); }
float sineOut(float t) { return std::sin(t * pi / 2); }
float sineInOut(float t) { return (1 - std::cos(t * pi)) / 2; }

// The exponential formulas miss their ends by a thousandth.
float expoIn(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float expoOut(float t) { return 1 - expoIn(1 - t); }
float expoInOut(float t) { return t < .5f ? expoIn(2 * t) / 2 : .5f + expoOut(2 * t - 1) / 2; }
Curve elasticOut(float period) {
  return [period](float t) {
    if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
    return 1 + std::exp2(-10 * t) * std::sin((t - period / 4) * 2 * pi / period);
  };
}

float circOut(float t) { return std::sqrt(1 - (t - 1) * (t - 1)); }
float backIn(float t) { return t * t * (2.70158f * t - 1.70158f); }
float backOut(float t) { return 1 - backIn(1 - t); }

}  // namespace ease
}  // namespace engine
