// Curves for actions, and motion that does not depend on the frame rate.
#pragma once

#include <functional>

namespace engine {

using Curve = std::function<float(float)>;  // 0 to 1 onto 0 to 1; none = linear

// How many frames of 1/60 s have passed, for motion that is given per frame. At most 6, after a long gap.
float frames(float dt);
void approach(float& x, float to, float keep, float k);  // x += (to - x) (1 - keep^k)
float spend(float& pending, float keep, float k);        // takes the same share out of a pending move

namespace ease {
Curve in(float rate);
Curve out(float rate);
Curve inOut(float rate);
Curve elasticOut(float period);
float sineIn(float t);
float sineOut(float t);
float sineInOut(float t);
float expoIn(float t);
float expoOut(float t);
float expoInOut(float t);
float circOut(float t);
float backIn(float t);
float backOut(float t);
}  // namespace ease

}  // namespace engine
