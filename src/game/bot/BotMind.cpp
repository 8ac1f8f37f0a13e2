#include "BotMind.h"

#include <cmath>
#include <utility>

#include "engine/Random.h"

using engine::roll;

namespace {

constexpr float onGroundBelow = standY + 5;
constexpr float timerRunsFrom = .01f;  // a timer below this has run out

bool oneIn(int n) { return roll(n) == 0; }
float apart(float a, float b) { return std::abs(a - b); }
bool rising(float a, float b, float c) { return a < b && b < c; }
bool closerThan(float limit, float dx, float dy) { return dx * dx + dy * dy < limit * limit; }

}  // namespace

void BotMind::kickOff() {
  kickoffWait = float(10 + roll(10));
  resetStand();
  mode = Mode(roll(2));
  stance = Stance::none;
  inPlay = true;
  keys_.ballControl = false;
  v.jamReleased = false;
  jumpTimer = defendTimer = 0;
}

void BotMind::goalFell(bool own) {
  inPlay = false;
  stance = Stance(own ? roll(4) : 1 + roll(3));
  prefersLowKick = oneIn(2);
}

bool BotMind::step(float f) {
  if (stance != Stance::none && oneIn(200)) stance = Stance(roll(4));
  if (!v.tutorial) weighBallControl(f);
  ballApproach = moveIssued = holdAttack = false;
  keys_ = {.ballControl = keys_.ballControl};
  v.sinceBotTouch += f;

  if (kickoffWait > 0) {
    kickoffWait -= f;
    if (kickoffWait <= 0 && v.score1 == 0 && v.score2 == 0) mode = Mode::attack;
    return false;
  }
  if (!inPlay && stance == Stance::stand) return false;
  if (oneIn(60)) resetStand();

  chooseTarget();
  if (inPlay) chooseMode();
  forceDefence(f);
  if (inPlay && mode == Mode::defend)
    holdPosition();
  else
    chase();
  if (!jumpPending() && v.mistake * float(roll(10)) < 2) weighJump();
  if (!jumpPending() && inPlay) blunder();
  if (wantsKick() && !holdsKickBack()) {
    const bool overFrozenHuman = v.humanFrozen && v.humanY < -20;
    kick(!overFrozenHuman && oneIn(2));
  }
  pressKeys(f);
  if (v.botY < onGroundBelow) closePlay();
  sufferEffects(f);
  return true;
}

// ---- Plans

void BotMind::resetStand() {
  homeX = v.forward(-float(190 + roll(21)));
  forwardHomeX = v.forward(-float(80 + roll(40)));
  leftLatch = rightLatch = false;
}

void BotMind::resetControllingTheBallWait() {
  ballControlWait = float(roll(900));
  ballControlPeriod = float(300 + roll(900));
}

// It dribbles only now and then, and only with the human far away.
void BotMind::weighBallControl(float f) {
  if (ballControlWait > 0) ballControlWait -= f;
  if (ballControlPeriod > 0) {
    ballControlPeriod -= f;
    if (ballControlPeriod < .1f) resetControllingTheBallWait();
  }
  const bool inAHurry = v.botWarned || v.humanFrozen || v.advantage;
  if (keys_.ballControl) {
    if (inAHurry || apart(v.ballX, v.humanX) < 1.3f * apart(v.ballX, v.botX) || uBall() < -215) {
      keys_.ballControl = false;
      mode = Mode::attack;
    } else if (oneIn(300)) {
      jumpAction();
    }
    return;
  }
  if (ballControlWait >= .1f || ballApproach || v.botSizedUp || inAHurry) return;
  const bool humanFar = uHuman() > 20 && apart(v.humanX, v.botX) > 200 && apart(targetX, v.humanX) > 1.3f * apart(targetX, v.botX);
  keys_.ballControl = humanFar && uBall() > -(215 + v.stadiumExtra.x);
}

void BotMind::chooseTarget() {
  if (!inPlay) {
    if (stance == Stance::follow) targetX = v.humanX;
    if (stance == Stance::pester) targetX = v.forward(uHuman() - 35);
    return;
  }
  const bool ballLeaves = (v.ballX > v.botX && v.ballVX > 1) || (v.ballX < v.botX && v.ballVX < -1);
  if (keys_.ballControl && std::abs(v.ballVX) < 2) {
    targetX = v.forward(uBall() - 55);
  } else if (ballLeaves) {
    targetX = v.ballX;
  } else {  // where it will land: the higher, the farther
    const float flight = (v.ballY + 60) * .4f;
    targetX = v.ballX + 10 * v.ballVX + (v.ballVX > 0 ? flight : -flight);
  }
}

void BotMind::chooseMode() {
  if (v.advantage || (v.ballY < 30 && std::abs(v.ballVY) < 2))
    mode = Mode::attack;
  else if (mode == Mode::defend && uBot() < 0 && v.mustAttack() && oneIn(50))
    mode = Mode::attack;

  const bool ballLiesAbout = impatient() && v.ballY < 0 && std::abs(v.ballVY) < 1;
  const bool humanInOwnHalf = uHuman() < 0;
  holdAttack = ballLiesAbout || rising(uHuman(), uBot(), uBall()) || (humanInOwnHalf && uBall() > uHuman() + 100);
  if (holdAttack || humanInOwnHalf) mode = Mode::attack;

  // The human jumps for a header: make room, or the ball goes over the bot.
  const bool humanHeads = !v.humanFrozen && v.humanY > standY && v.ballY > -20 && apart(targetX, v.humanX) < 150;
  if (humanHeads && rising(uBot(), uBall(), uHuman()) && apart(v.botX, v.humanX) < 350) burst(backIsLeft() ? leftTimer : rightTimer);
}

void BotMind::forceDefence(float f) {
  if (std::exchange(v.jamReleased, false) && !v.botSizedUp) defendTimer = 60;
  if (defendTimer > 0) {
    mode = Mode::defend;
    defendTimer -= f;
  }
  const bool outnumbered = v.humanCloneOrBallFaded && !v.botHasClone;
  const bool blind = v.humanInvisible && !v.botInvisible && !v.humanFrozen;
  if (outnumbered || blind) mode = Mode::defend;
}

// ---- Running

void BotMind::chase() {
  leftLatch = rightLatch = false;
  const bool slowAndLow = (std::abs(v.ballVY) < 1 || v.ballVY < -2) && v.ballY < -20 && std::abs(v.ballVX) < 4;
  if (slowAndLow && apart(v.ballX, v.botX) < 100) {
    keys_.ballControl = false;
    ballApproach = true;
    headFor(targetX, 0);
  } else {
    runAtBall();
  }
}

void BotMind::runAtBall() {
  if (!inPlay || keys_.ballControl || ballSpeedForward() < 0)
    headFor(targetX, 10);
  else if (!holdAttack && uHuman() > 0 && apart(targetX, v.botX) > 1.5f * apart(targetX, v.humanX))
    mode = Mode::defend;
  else
    headFor(v.ballX, 10);
}

void BotMind::headFor(float x, float nearEnough) {
  if (x > v.botX + nearEnough) {
    rightLatch = true;
    moveRight();
  } else if (x < v.botX - nearEnough) {
    leftLatch = true;
    moveLeft();
  }
}

void BotMind::holdPosition() {
  const bool nearerInOwnHalf = apart(targetX, v.humanX) > apart(targetX, v.botX) && uBall() < 0;
  if (nearerInOwnHalf || rising(v.forward(targetX), uBot(), uHuman())) return chase();
  const float home = v.botWarned || uHuman() > 100 + v.stadiumExtra.x ? forwardHomeX : homeX;
  if (v.botX < home && !rightLatch) {
    leftLatch = true;
    moveRight();
  } else if (v.botX > home && !leftLatch) {
    rightLatch = true;
    moveLeft();
  }
}

// Holds a direction key for a few steps. A clumsy bot holds it longer, and so overshoots.
void BotMind::burst(float& timer) {
  if (std::exchange(moveIssued, true) || leftTimer >= timerRunsFrom || rightTimer >= timerRunsFrom) return;
  timer = keys_.ballControl ? 5 : 5 + v.mistake * float(roll(15));
}

// ---- Jumps and kicks

void BotMind::weighJump() {
  if (!inPlay && stance == Stance::follow) return jumpAction();
  const bool farBehind = uHuman() > -50 && apart(targetX, v.botX) > 250 - 100 * v.mistake && ballSpeedForward() > 0;
  if (farBehind && oneIn(150 - int(100 * v.mistake))) return jumpAction();

  const float size = reachFactor();
  const bool ballPasses = rising(uBall() + 8 * ballSpeedForward(), uBot(), uBall());
  const bool header = ballPasses && v.ballY > -40 * size && rising(10 * size, v.ballY + 4 * v.ballVY, 35 * size);
  const bool duel = rising(uBot(), uHuman(), uBot() + 50) && uHuman() > uBall() && v.humanY > standY && v.ballY > -20;
  const bool overhead = apart(v.ballX, v.botX) < 20 && rising(-20, v.ballY, 40);
  if (header || duel || overhead) jumpAction();
}

// A weak bot sometimes jumps over a ball that rolls at it.
void BotMind::blunder() {
  const bool rollsAtIt = v.ballY < -30 && rising(uBot() + 25, uBall(), uBot() + 50) && uBall() + 10 * ballSpeedForward() < uBot();
  if (rollsAtIt && apart(v.botX, v.humanX) < 200 * v.mistake + 100 && float(roll(200)) < 10 * v.mistake) jumpTimer = timerRunsFrom;
}

bool BotMind::jumpPending() const { return jumpTimer >= timerRunsFrom; }

void BotMind::jumpAction() {
  if (!jumpPending()) jumpTimer = v.mistake * float(roll(25)) + timerRunsFrom;
  if (v.handicap) jumpTimer = jumpTimer * 1.5f + 15;
  if (v.fireBall) jumpTimer += 15;
}

bool BotMind::wantsKick() const {
  if (!keys_.ballControl && oneIn(400)) return true;  // for no reason, as people do
  if (v.botFrozen) return int(v.mistake * float(roll(10))) == 0;
  if (keys_.ballControl && !(std::abs(v.ballVX) > 5 && v.ballY < 0)) return false;
  // After ten seconds without the ball it kicks from farther away and at once, or it may wedge the ball against a standing player for ever.
  const float reach = impatient() ? 45 : 35;  // the boot itself reaches 50
  const bool inReach = uBall() > uBot() && closerThan(reach * reachFactor(), v.ballX - v.botX, v.ballY - v.botY);
  return inReach && (impatient() || uBot() > 150 * v.mistake - 50 || oneIn(int(5 * v.mistake) + 2));
}

// It pushes a slow ball along until the goal is near enough.
bool BotMind::holdsKickBack() const {
  if (v.botFrozen || !ballApproach || uBot() > 30) return false;
  return uBot() <= -50 || !oneIn(150);
}

void BotMind::kick(bool low) {
  if (low)
    keys_.intentLowKick = true;
  else
    keys_.intentKick = true;
}

// ---- Keys

void BotMind::pressKeys(float f) {
  const float wall = 220 + v.stadiumExtra.x;
  if (v.botX < -wall) leftTimer = 0;
  if (v.botX > wall) rightTimer = 0;
  keys_.intentLeft = leftTimer > 0;
  if (keys_.intentLeft) leftTimer -= f;
  keys_.intentRight = rightTimer > 0;
  if (keys_.intentRight) rightTimer -= f;
  if (jumpTimer > 0) {
    jumpTimer -= f;
    keys_.intentJump = !jumpPending();
  }
}

void BotMind::closePlay() {
  const bool ballCloseAndStaysUp = apart(v.ballX, v.botX) <= 50 && (v.ballVY >= 0 || v.ballY + 10 * v.ballVY >= 50);
  if (v.humanY < onGroundBelow && !ballCloseAndStaysUp) {
    if (closerThan((v.scale1 + v.scale2) / 2 * 37, v.humanX - v.botX, v.humanY - v.botY)) tangleWithHuman();
    return;
  }
  // On its way back it would push the ball into its own goal: hop over it.
  float& backTimer = backIsLeft() ? leftTimer : rightTimer;
  if (std::abs(v.ballVY) < 1 && uBall() < uBot() && apart(v.ballX, v.botX) < 40 && backTimer > 0) {
    leftTimer = rightTimer = 0;
    backTimer = 45;
    jumpAction();
  }
}

void BotMind::tangleWithHuman() {
  if (!inPlay && stance == Stance::pester) {
    const bool movesBack = backIsLeft() ? keys_.intentLeft : keys_.intentRight;
    if (movesBack && uHuman() < uBot())
      jumpAction();
    else if (roll(5) < 2)
      kick(prefersLowKick);
    return;
  }
  const bool blocked = (keys_.intentRight && v.humanX > v.botX) || (keys_.intentLeft && v.humanX < v.botX);
  if (!blocked) return;
  if (apart(v.ballX, v.botX) <= 50)
    jumpTimer = timerRunsFrom;
  else
    jumpAction();
}

void BotMind::sufferEffects(float f) {
  if (v.botFrozen) {
    keys_.intentLeft = keys_.intentRight = keys_.intentJump = false;
    frozenTime += f;
    if (frozenTime < 20) keys_.intentKick = keys_.intentLowKick = false;
  } else {
    frozenTime = 0;
    reversedTime = v.botReversed ? reversedTime + f : 0;
    // It takes a second or two to get used to reversed controls.
    if (v.botReversed && reversedTime < 60 + 60 * v.mistake) std::swap(keys_.intentLeft, keys_.intentRight);
  }
  if (std::exchange(v.hitBack, false)) kick(oneIn(2));
  if (v.botFainted) keys_ = {.ballControl = keys_.ballControl};
}
