#pragma once

#include "core/Words.h"
#include "engine/Particles.h"

class PlayerActor;
class PlayerFigure;

// What a match does to a figure: ice, hits and stars, size, invisibility, reversed controls. The match page decides when.
class FigureEffects {
 public:
  struct State {
    bool on = false;
    float left = 0;  // seconds; counted down only when this device plays the match, not a server
    bool runsOut(float dt) {
      if (!on) return false;
      left -= dt;
      return left < .001f;
    }
  };

  FigureEffects(PlayerActor& actor, PlayerFigure& figure, bool inMatch);

  void freeze(float seconds);
  void unfreeze();
  void hitIce();

  void takeHit(bool attackerBig, bool legHit);
  void heal(float dt);
  void comaIn();
  void comaOut();
  void resetComa();

  void sizeUp(float seconds);
  void sizeNormal();
  void goInvisible(bool ownView, float seconds);
  void goVisible();
  void moveNormal();

  void normal();
  void countDown(float dt);

  State frozen, coma, big, invisible, reversed;
  bool headSways() const;

 private:
  bool heldBig() const;  // by a rule of the room
  bool heldInvisible() const;
  void tintFace(Color color);
  void fadeAll(int opacity, float seconds);
  void addStars();
  void wobbleHead();

  PlayerActor& actor_;
  PlayerFigure& figure_;
  engine::Particles *sparkle_ = nullptr, *iceBreak_ = nullptr, *iceHit_ = nullptr;  // only in a match
  Sprite* ice_ = nullptr;
  engine::Weak<Node> stars_;
  engine::ActionId sway_ = 0;
  int iceHits_ = 0;
  int iceHitsLeft_ = 0;
  double lastHit_ = -1;
};
