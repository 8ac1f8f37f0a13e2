#include "Footballer.h"

#include <algorithm>
#include <cmath>

#include "match/Field.h"

match::InputEvent standin::nextMove(const match::State& state, const match::Rules& rules, int player) {
  using match::Field;
  const match::PlayerState& me = state.players[player];
  const double ahead = Field::seen(player, state.ballX - me.x);  // positive: toward the other goal
  const double above = state.ballY - me.y;
  const double speed = Field::seen(player, match::gameBallSpeed(rules, state.ballVx));
  const double stepsAhead = std::clamp(above / 5, 4., 25.);  // a high ball takes longer to come down
  const double way = ahead + speed * stepsAhead - 25;

  match::InputEvent move;
  if (std::abs(way) > 8) move.buttons = (way > 0) == (player == 0) ? match::button::right : match::button::left;
  const bool header = ahead > 0 && ahead + speed * 8 < 45 && above > 35 && above < 110;
  const bool inTheWay = ahead < 0 && ahead > -55 && above < 30;  // walking back he would push the ball into his own goal
  if (header || inTheWay) move.actions |= match::button::jump;
  if (Field(state, rules).kickReaches(player))
    move.actions |= state.time / 1'000'000 % 3 ? match::button::highKick : match::button::lowKick;
  return move;
}
