#pragma once

#include <array>
#include <vector>

#include "MatchStage.h"
#include "game/local/Pitch.h"

// One frame of the match page: runs what is due, in a fixed order, and draws the match between its last two steps.
class MatchView {
 public:
  explicit MatchView(Match& match) : match_(match) {}
  void update(float dt);

  void forgetLastStep() { before_ = places(); }  // call it after placing a body, or it glides to the new place
  void showKickEffect(int side);                 // at the ball
  void hideKickEffects();
  void clearTrail();
  void turnBall(float movedX);

 private:
  enum Body { figure1, figure2, ball, clone1, clone2, bodies };
  using Places = std::array<Vec2, bodies>;

  Places places() const;
  bool play(float dt);  // false: the menu has paused it
  void runSteps(float dt);
  void drawBodies();
  void drawKickEffects();
  void drawFireball(float dt);
  void drawTrail(bool on);
  void addTrailDot(Vec2 at);
  void fadeTrail();
  void drawShadows();

  Match& match_;
  // Starts with half a step. So at 60 frames a second each frame runs exactly one step, and already draws half of its movement.
  float stepAccumulator_ = stepSeconds / 2;
  Places before_{};
  BySide<float> kickEffectAge_{};  // in steps
  std::vector<Sprite*> trail_, trailPool_;
  float trailClock_ = 0;
  bool trailWasOn_ = false;
  Vec2 trailFrom_{}, fireballFrom_{};
};
