#include "Contact.h"

#include <algorithm>
#include <cmath>

#include "Math.h"
#include "Measures.h"

namespace match {
namespace {

constexpr double shotSpeed = 12;
constexpr double powershotSpeed = 20;
constexpr double loftPerUnit = 0.04;  // degrees for each unit of a shot's way

constexpr int pointsOfBar = 4;
constexpr double barPointGap = 10;
constexpr double barBackX = 240;

}  // namespace

Angle angleOf(double radians) {
  Angle angle;
  mm::sincos(radians, angle.sin, angle.cos);
  return angle;
}

Angle towards(Vec from, Vec to) { return angleOf(mm::atan2(to.y - from.y, to.x - from.x)); }

double speed(Vec v) { return mm::sqrt(v.x * v.x + v.y * v.y); }

double grownReach(double growth, double r2) {
  if (growth == 0) return r2;
  const double reach = growth + mm::sqrt(r2);
  return reach > 0 ? reach * reach : 0;
}

Vec shot(Vec ball, Vec aim, double kick) {
  const double bend = ((ball.x - aim.x) * pi * loftPerUnit) / (kick * (kick * 180));
  const Angle way = angleOf(mm::atan2(aim.y - ball.y, aim.x - ball.x) - bend);
  return {kick * (way.cos * shotSpeed), kick * (way.sin * shotSpeed)};
}

Vec powershot(Vec ball, Vec aim, double kick) {
  const Angle way = towards(ball, aim);
  return {kick * (way.cos * powershotSpeed), kick * (way.sin * powershotSpeed)};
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

int barPoints(double growth) { return growth == 0 ? pointsOfBar : 1; }

double barPointX(int point, double ballX, double growth, double extraWidth) {
  const double inRow = extraWidth + (barFrontX + barPointGap * point);
  const double x = growth == 0 ? inRow : std::clamp(std::fabs(ballX), barFrontX + extraWidth, barBackX + extraWidth);
  return ballX < 0 ? -x : x;
}

Angle towardsBar(Vec ball, Vec bar) {
  constexpr double tilt = 0.2617;  // 15 degrees
  const double radians = mm::atan2(bar.y - ball.y, bar.x - ball.x);
  const bool onTop = -1.832 < radians && radians < -1.309;  // within 15 degrees of straight down
  if (!onTop) return angleOf(radians);
  return angleOf(ball.x < 0 ? radians - tilt : radians + tilt);
}

}  // namespace match
