#include "Math.h"

#include <cmath>
#include <span>

#include "Measures.h"

namespace match::mm {
namespace {

constexpr double halfPi = pi / 2;
constexpr double twoOverPi = 0.6366197723675814;
// Half pi in two parts, so that taking multiples of it from an angle loses no bits.
constexpr double halfPiHead = 1.5707963267341256;
constexpr double halfPiTail = 6.077100506506192e-11;

constexpr double thirtyDegrees = 0.5235987755982988;
constexpr double tan15Degrees = 0.2679491924311227;
constexpr double tan30Degrees = 0.5773502691896257;

// The factors of the Taylor series, from the highest power down.
constexpr double atanFactors[] = {1.0 / 21, 1.0 / 19, 1.0 / 17, 1.0 / 15, 1.0 / 13, 1.0 / 11, 1.0 / 9, 1.0 / 7, 1.0 / 5, 1.0 / 3};
// 1/17!, 1/15! and so on to 1/3!
constexpr double sinFactors[] = {2.8114572543455206e-15, 7.647163731819816e-13, 1.6059043836821613e-10, 2.505210838544172e-08,
                                 2.7557319223985893e-06, 0.0001984126984126984, 0.008333333333333333,   0.16666666666666666};
// 1/16!, 1/14! and so on to 1/2!
constexpr double cosFactors[] = {4.779477332387385e-14, 1.1470745597729725e-11, 2.08767569878681e-09, 2.755731922398589e-07,
                                 2.48015873015873e-05,  0.001388888888888889,   0.041666666666666664, 0.5};

// 1 - a x^2 + b x^4 - ..., with a as the last factor.
double series(double x, std::span<const double> factors) {
  const double square = x * x;
  double sum = 0;
  for (double factor : factors) sum = square * (factor - sum);
  return 1 - sum;
}

// For 0 to 1. The series is good only for small angles, so a larger one is turned back first.
double atanSeries(double tangent) {
  const bool turned = tangent > tan15Degrees;
  if (turned) tangent = (tangent - tan30Degrees) / (tangent * tan30Degrees + 1);
  const double angle = tangent * series(tangent, atanFactors);
  return turned ? angle + thirtyDegrees : angle;
}

}  // namespace

double sqrt(double x) { return x > 0 ? std::sqrt(x) : 0; }

double atan2(double y, double x) {
  if (x == 0 && y == 0) return 0;
  const double width = std::fabs(x);
  const double height = std::fabs(y);
  double angle = width >= height ? atanSeries(height / width) : halfPi - atanSeries(width / height);
  if (x < 0) angle = pi - angle;
  return y < 0 ? -angle : angle;
}

void sincos(double x, double& s, double& c) {
  // A larger angle has no meaningful quadrant, and its number might not fit an integer.
  if (!(std::fabs(x) < 1e15)) {
    s = 0;
    c = 1;
    return;
  }
  const double quarters = x * twoOverPi;
  const int64_t quadrant = quarters >= 0 ? int64_t(quarters + 0.5) : -int64_t(0.5 - quarters);
  const double rest = (x - double(quadrant) * halfPiHead) - double(quadrant) * halfPiTail;
  const double sinRest = rest * series(rest, sinFactors);
  const double cosRest = series(rest, cosFactors);
  switch (quadrant & 3) {
    case 0:
      s = sinRest;
      c = cosRest;
      break;
    case 1:
      s = cosRest;
      c = -sinRest;
      break;
    case 2:
      s = -sinRest;
      c = -cosRest;
      break;
    default:
      s = -cosRest;
      c = sinRest;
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
  constexpr int terms = 18;
  double sum = 1;
  for (int n = terms; n > 0; --n) sum = (x * sum) / n + 1;
  return sum;
}

// Xorshift, which would never leave 0.
uint32_t nextRandom(uint32_t& state) {
  if (state == 0) state = 1;
  state ^= state << 13;
  state ^= state >> 17;
  state ^= state << 5;
  return state;
}

}  // namespace match::mm
