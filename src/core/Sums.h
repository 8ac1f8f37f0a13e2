// Arithmetic on numbers that a server has sent, which may lie at the very ends of an int.
#pragma once

#include <algorithm>
#include <climits>
#include <cstdint>

// Clamps to ±INT_MAX, so that the result can be negated.
constexpr int saturated(int64_t n) { return int(std::clamp<int64_t>(n, -INT_MAX, INT_MAX)); }
constexpr int saturatedSum(int a, int b) { return saturated(int64_t(a) + b); }
constexpr int saturatedDifference(int a, int b) { return saturated(int64_t(a) - b); }
