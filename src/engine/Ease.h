#pragma once

#include <functional>

namespace engine {

using Curve = std::function<float(float)>;  // 0 to 1 onto 0 to 1; none = linear

// Motion that is given per frame of 1/60 s: how many of those have passed, 6 after a long gap.
float frames(float dt);
void approach(float& x, float to, float keep, float k);  // x += (to - x) (1 - keep^k)
float spend(float& pending, float keep, float k);        // takes the same share out of a pending move

namespace ease {
Curve in(float rate), out(float rate), inOut(float rate), elasticOut(float period);
float sineIn(float t), sineOut(float t), sineInOut(float t), expoIn(float t), expoOut(float t), expoInOut(float t), circOut(float t),
    backIn(float t), backOut(float t);
}  // namespace ease

}  // namespace engine
