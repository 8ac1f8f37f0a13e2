#include "Math.h"

#include <cmath>

namespace match::mm {
namespace {

// One round of the nested series: from its last factor to its first.
template <class... Factors>
double series(double x2, double last, Factors... factors) {
  double sum = x2 * last;
  ((sum = x2 * (factors - sum)), ...);
  return sum;
}

double atanSeries(double t) {
  const bool reduced = t > 0.2679491924311227;
  if (reduced) t = (t - 0.5773502691896257) / (t * 0.5773502691896257 + 1);
  const double q = series(t * t, 0.047619047619047616, 0.05263157894736842, 0.058823529411764705, 0.06666666666666667, 0.07692307692307693,
                          0.09090909090909091, 0.1111111111111111, 0.14285714285714285, 0.2, 0.3333333333333333);
  const double angle = t * (1 - q);
  return reduced ? angle + 0.5235987755982988 : angle;
}

}  // namespace

double sqrt(double x) { return x > 0 ? std::sqrt(x) : 0; }

double atan2(double y, double x) {
  if (x == 0 && y == 0) return 0;
  const double ax = std::fabs(x), ay = std::fabs(y);
  double angle = ax >= ay ? atanSeries(ay / ax) : 1.5707963267948966 - atanSeries(ax / ay);
  if (x < 0) angle = 3.141592653589793 - angle;
  return y < 0 ? -angle : angle;
}

void sincos(double x, double& s, double& c) {
  // Beyond this no quadrant can be told, and none fits an integer.
  if (!(std::fabs(x) < 1e15)) {
    s = 0, c = 1;
    return;
  }
  const double turns = x * 0.6366197723675814;
  const int64_t quadrant = turns >= 0 ? int64_t(turns + 0.5) : -int64_t(0.5 - turns);
  const double k = double(quadrant);
  const double f = (x - k * 1.5707963267341256) - k * 6.077100506506192e-11;
  const double g = f * f;
  const double s0 = f * (1 - series(g, 2.8114572543455206e-15, 7.647163731819816e-13, 1.6059043836821613e-10, 2.505210838544172e-08,
                                    2.7557319223985893e-06, 0.0001984126984126984, 0.008333333333333333, 0.16666666666666666));
  const double c0 = 1 - series(g, 4.779477332387385e-14, 1.1470745597729725e-11, 2.08767569878681e-09, 2.755731922398589e-07,
                               2.48015873015873e-05, 0.001388888888888889, 0.041666666666666664, 0.5);
  switch (quadrant & 3) {
    case 0:
      s = s0, c = c0;
      break;
    case 1:
      s = c0, c = -s0;
      break;
    case 2:
      s = -s0, c = -c0;
      break;
    default:
      s = -c0, c = s0;
  }
}

double sin(double x) {
  double s, c;
  sincos(x, s, c);
  return s;
}

double cos(double x) {
  double s, c;
  sincos(x, s, c);
  return c;
}

double expSmall(double x) {
  double r = 1;
  for (int n = 18; n > 0; --n) r = (x * r) / n + 1;
  return r;
}

uint32_t nextRandom(uint32_t& state) {
  if (state == 0) state = 1;
  state ^= state << 13;
  state ^= state >> 17;
  state ^= state << 5;
  return state;
}

}  // namespace match::mm
