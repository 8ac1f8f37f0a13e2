#include "engine/Ease.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Ease, CurvesStartAndEndExactly) {
  const std::vector<std::pair<Curve, float>> curves{// and where they are at a quarter
                                                    {ease::in(2), .0625f},
                                                    {ease::out(2), .5f},
                                                    {ease::inOut(3), .0625f},
                                                    {ease::sineIn, .07612f},
                                                    {ease::sineOut, .38268f},
                                                    {ease::sineInOut, .14645f},
                                                    {ease::expoIn, .00552f},
                                                    {ease::expoOut, .82322f},
                                                    {ease::expoInOut, .015625f},
                                                    {ease::circOut, .66144f},
                                                    {ease::backIn, -.06414f},
                                                    {ease::backOut, .81741f},
                                                    {ease::elasticOut(.7f), 1.11026f}};
  for (size_t i = 0; i < curves.size(); ++i) {
    const auto& [curve, quarter] = curves[i];
    EXPECT_NEAR(curve(0), 0, 1e-6) << i;
    EXPECT_NEAR(curve(1), 1, 1e-6) << i;
    EXPECT_NEAR(curve(.25f), quarter, 1e-4) << i;
  }
}

TEST(Ease, MotionPerFrameIsTheSameAtEveryRate) {
  float slow = 0, fast = 0, pending = 100, spent = 0;
  for (int i = 0; i < 30; ++i) approach(slow, 100, .9f, frames(1 / 30.f));
  for (int i = 0; i < 120; ++i) approach(fast, 100, .9f, frames(1 / 120.f));
  for (int i = 0; i < 120; ++i) spent += spend(pending, .9f, frames(1 / 120.f));
  EXPECT_NEAR(slow, fast, .01f);
  EXPECT_NEAR(spent, fast, .01f);
  EXPECT_EQ(frames(2), 6);
}

}  // namespace
