#pragma once

#include "Field.h"
#include "Math.h"

namespace match {

// Whether another step of this length ends by `until`.
bool due(const State& state, int64_t until, int64_t length);

// The rules of the game and how the ball bounces. `NormalStep` and `PreciseStep` derive from it, and add how things move and meet.
class Referee {
 protected:
  // The units in which a step keeps the ball's speed.
  struct Units {
    double vx = 1, vy = 1;  // what is stored for a speed of 1 per normal step
    double lift = 0;        // added to vy, so that a launched ball flies as high as in the normal step
  };
  Referee(State& state, const Rules& rules, std::vector<Event>* events, double dt, Units units);

  void event(EventKind kind, int player = -1, int value = 0);
  bool ends(double& timer);  // lowers it; true when it runs out

  // Phases and clock.
  void countDown();
  void runClock();
  void testGoal();
  void pause();

  // What players do, and what is done to them.
  void setButtons(int p, const InputEvent& input);
  bool pressKicks(int p, uint8_t actions);  // false if he pressed none, or is knocked out
  void useItem(int p, Item item);
  void freeze(int p, double seconds);
  void chipIce(int p);
  void hit(int p, bool strong);  // hits the other player, if he is within reach
  void watchWasting(int p);

  // The ball.
  Vec ball() const { return {state.ballX, state.ballY}; }
  void place(Vec to);
  void thaw();  // if it is frozen
  void endJuggling();
  void kick(int p, double cooldown);
  void bounceOff(int p, Angle toCentre, bool head);
  void bounceOffFloor(bool lands);
  void bounceOffWall(int p);  // behind his goal
  void bounceOffCeiling();
  void bounceOffBar(Vec bar, double radius);
  void coolFireball();
  void release();  // a squeezed ball

  // The bomb on it.
  void armBomb(int owner);
  void burnFuse();
  void explodeBomb();
  void touchBomb(int p);  // sets off the other player's bomb

  State& state;
  const Rules& rules;
  const Field field;
  const double dt;
  const Units units;
  int64_t now = 0;  // when events happen

 private:
  uint32_t draw() { return mm::nextRandom(state.rng); }
  void shoot(int p);
  Vec juggled(int p, Vec velocity);
  void launch(Vec from, double vx, double vy);
  void kickOff();
  void finish();
  void stop(PlayerState& player);
  void knockOut(int p);

  std::vector<Event>* const events_;
};

}  // namespace match
