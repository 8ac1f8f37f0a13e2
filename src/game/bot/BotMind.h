// The computer opponent's next move: where it runs, when it jumps and kicks. Its timers count steps.
#pragma once

#include "BotView.h"

class BotMind {
 public:
  BotMind(BotView& view, BotKeys& keys) : v(view), keys_(keys) {}
  void kickOff();
  void goalFell(bool own);
  bool step(float f);  // false: it stands and waits
  bool playing() const { return inPlay; }
  bool busyWithBall() const { return keys_.ballControl || ballApproach; }

 private:
  enum class Mode { defend, attack };
  enum class Stance { none = -1, keepTarget, follow, pester, stand };  // between a goal and the next kick-off

  // Plans
  void resetStand();
  void resetControllingTheBallWait();
  void weighBallControl(float f);
  void chooseTarget();
  void chooseMode();
  void forceDefence(float f);

  // Running
  void chase();
  void runAtBall();
  void headFor(float x, float nearEnough);
  void holdPosition();
  void moveLeft() { burst(leftTimer); }
  void moveRight() { burst(rightTimer); }
  void burst(float& timer);

  // Jumps and kicks
  void weighJump();
  void blunder();
  void jumpAction();
  bool jumpPending() const;
  bool wantsKick() const;
  bool holdsKickBack() const;
  void kick(bool low);

  // Keys
  void pressKeys(float f);
  void closePlay();
  void tangleWithHuman();
  void sufferEffects(float f);

  float uBall() const { return v.forward(v.ballX); }
  float uBot() const { return v.forward(v.botX); }
  float uHuman() const { return v.forward(v.humanX); }
  float ballSpeedForward() const { return v.forward(v.ballVX); }
  bool backIsLeft() const { return v.humanSide == 2; }
  bool impatient() const { return v.sinceBotTouch > 600; }  // ten seconds without the ball
  float reachFactor() const { return v.botSizedUp ? 3 : 1; }

  BotView& v;
  BotKeys& keys_;
  bool inPlay = false;
  Mode mode = Mode::defend;
  Stance stance = Stance::keepTarget;
  float targetX = 0;
  float homeX = 0, forwardHomeX = 0;
  bool leftLatch = false, rightLatch = false;  // keep it from turning back and forth at its home point
  bool ballApproach = false;                   // in this step: it runs onto a slow, low ball
  bool holdAttack = false;                     // in this step: it attacks even if the human is nearer
  bool moveIssued = false;                     // in this step: it has chosen a direction
  bool prefersLowKick = false;
  float kickoffWait = 0, defendTimer = 0;
  float leftTimer = 0, rightTimer = 0, jumpTimer = 0;
  float ballControlWait = 0, ballControlPeriod = 1;
  float frozenTime = 0, reversedTime = 0;
};
