#include "match/Math.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace match {

// EXPECT_EQ throughout: the last bit counts.
TEST(MatchMath, Angles) {
  EXPECT_EQ(mm::atan2(0, 0), 0);
  EXPECT_EQ(mm::atan2(-0.0, 0), 0);
  EXPECT_EQ(mm::atan2(1, 0), 1.5707963267948966);
  EXPECT_EQ(mm::atan2(0, -1), 3.141592653589793);
  EXPECT_EQ(mm::atan2(1, 1), 0.7853981633974512);
  EXPECT_EQ(mm::atan2(-1, -1), -2.356194490192342);
}

TEST(MatchMath, SineAndCosine) {
  const double cases[][3] = {{0, 0, 1}, {1, 0.8414709848078965, 0.5403023058681398}, {1.5707963267948966, 1, 6.12323399538461e-17}};
  for (auto [x, sine, cosine] : cases) {
    EXPECT_EQ(mm::sin(x), sine);
    EXPECT_EQ(mm::cos(x), cosine);
    EXPECT_EQ(mm::sin(-x), -sine);
    EXPECT_EQ(mm::cos(-x), cosine);
  }
  for (double x = -20; x < 20; x += 0.37) {
    EXPECT_NEAR(mm::sin(x), std::sin(x), 1e-14);
    EXPECT_NEAR(mm::cos(x), std::cos(x), 1e-14);
  }
  EXPECT_EQ(mm::cos(std::numeric_limits<double>::infinity()), 1) << "a skill of 0 aims at infinity";
}

TEST(MatchMath, RootsAndPowers) {
  EXPECT_EQ(mm::sqrt(2), std::sqrt(2.0));
  EXPECT_EQ(mm::sqrt(-4), 0);
  EXPECT_EQ(mm::sqrt(std::nan("")), 0);
  EXPECT_EQ(mm::expSmall(0), 1);
  EXPECT_EQ(mm::expSmall(-0.00854278547547585), 0.9914936004303155);
}

}  // namespace match
