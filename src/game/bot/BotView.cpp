#include "BotView.h"

bool BotView::mustAttack() const {
  if (botWarned || advantage) return true;
  const int behind = humanSide == 2 ? score2 - score1 : score1 - score2;
  if (!has(RoomFeature::refereeEndsAnyTime)) {
    if (secondsLeft < 15) return behind >= 1;
    if (secondsLeft < 30) return behind >= 2;
  }
  return behind >= 3;
}

bool BotView::ballIsAbovePlayerGoal() const { return forward(ballX) > goalLine() && ballY > crossbarHeight(humanGoalScale) && ballY < 90; }

bool BotView::ballIsGoingForGoal() const {
  constexpr float stepsAhead = 10;
  const float height = ballY + stepsAhead * ballVY;
  return forward(ballX + stepsAhead * ballVX) < -goalLine() && height > 7 && height < crossbarHeight(botGoalScale) + 30;
}
