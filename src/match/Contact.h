#pragma once

// The plain formulas of kicks and collisions, in field units and speeds per step of 1/60 s.
namespace match {

struct Vec {
  double x = 0, y = 0;
};
struct Angle {
  double sin = 0, cos = 1;
};

Angle angleOf(double radians);
Angle towards(Vec from, Vec to);
inline double distance2(Vec a, Vec b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }
double speed(Vec v);

double grownReach(double growth, double r2);  // a squared contact radius, widened by the ball's growth

// The speed that a kick gives. `kick` is the kicker's skill.
Vec shot(Vec ball, Vec aim, double kick);
Vec powershot(Vec ball, Vec aim, double kick);

// Where to put a ball that has come too near (`outside`, `slidOut`), and how it flies off. `toCentre` points from the ball to what it
// touched.
Vec outside(Vec centre, Angle toCentre, double radius);
Vec slidOut(Vec ball, Vec centre, double radius, bool toLeft, double floor, double wall);  // along the floor, if pushed below it
Vec reflected(Vec velocity, Angle toCentre);

// A crossbar is a row of points. For a ball of another size it is a single one, the nearest.
int barPoints(double growth);
double barPointX(int point, double ballX, double growth, double extraWidth);
Angle towardsBar(Vec ball, Vec bar);  // a ball right on top rolls off

}  // namespace match
