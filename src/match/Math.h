#pragma once

#include <cstdint>

// The only mathematics the match uses: plain IEEE operations in a fixed order, so that every device computes the same bits.
namespace match::mm {

double sqrt(double x);  // 0 for a negative number or NaN
double atan2(double y, double x);
void sincos(double x, double& s, double& c);
double sin(double x);
double cos(double x);
double expSmall(double x);  // e^x near 0

uint32_t nextRandom(uint32_t& state);

}  // namespace match::mm
