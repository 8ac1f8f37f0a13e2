#include "Contact.h"

#include <algorithm>
#include <cmath>

#include "Math.h"

namespace match {

Angle angleOf(double radians) {
  Angle a;
  mm::sincos(radians, a.sin, a.cos);
  return a;
}

Angle towards(Vec from, Vec to) { return angleOf(mm::atan2(to.y - from.y, to.x - from.x)); }

double speed(Vec v) { return mm::sqrt(v.x * v.x + v.y * v.y); }

double grownReach(double growth, double r2) {
  if (growth == 0) return r2;
  const double r = growth + mm::sqrt(r2);
  return r > 0 ? r * r : 0;
}

Vec shot(Vec ball, Vec aim, double kick) {
  const double bend = ((ball.x - aim.x) * 3.141592653589793 * 0.04) / (kick * (kick * 180));
  const Angle a = angleOf(mm::atan2(aim.y - ball.y, aim.x - ball.x) - bend);
  return {kick * (a.cos * 12), kick * (a.sin * 12)};
}

Vec powershot(Vec ball, Vec aim, double kick) {
  const Angle a = towards(ball, aim);
  return {kick * (a.cos * 20), kick * (a.sin * 20)};
}

Vec outside(Vec centre, Angle toCentre, double radius) { return {centre.x - radius * toCentre.cos, centre.y - radius * toCentre.sin}; }

Vec slidOut(Vec ball, Vec centre, double radius, bool toLeft, double floor, double wall) {
  if (ball.y >= floor) return ball;
  const double reach = mm::sqrt(radius * radius - (centre.y - floor) * (centre.y - floor));
  const double x = toLeft ? centre.x - reach : centre.x + reach;
  return wall >= std::fabs(x) ? Vec{x, floor} : ball;
}

Vec reflected(Vec velocity, Angle toCentre) {
  const double v = speed(velocity);
  return {v * -toCentre.cos, v * -toCentre.sin};
}

int barPoints(double growth) { return growth == 0 ? 4 : 1; }

double barPointX(int point, double ballX, double growth, double extraWidth) {
  const double x = growth == 0 ? extraWidth + (210 + 10 * point) : std::clamp(std::fabs(ballX), 210 + extraWidth, 240 + extraWidth);
  return ballX < 0 ? -x : x;
}

Angle towardsBar(Vec ball, Vec bar) {
  double a = mm::atan2(bar.y - ball.y, bar.x - ball.x);
  if (-1.832 < a && a < -1.309) a = ball.x < 0 ? a - 0.2617 : a + 0.2617;
  return angleOf(a);
}

}  // namespace match
