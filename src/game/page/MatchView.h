#pragma once

#include <array>
#include <vector>

#include "MatchStage.h"

// One frame of the match page: runs what is due, in a fixed order, and draws the match between its last two steps.
class MatchView {
 public:
  explicit MatchView(Match& match) : match_(match) {}
  void update(float dt);
  void stop() { stopped_ = true; }  // for good

  void forgetLastStep() { before_ = places(); }  // what has been placed anew does not glide there
  void showKickEffect(int side);                 // at the ball
  void hideKickEffects();
  void clearTrail();
  void turnBall(float movedX);

 private:
  enum Body { figure1, figure2, ball, clone1, clone2, bodies };
  using Places = std::array<Vec2, bodies>;
  struct TrailDot {
    Sprite* sprite;
    float opacity;
    Vec2 scale;
  };

  Places places() const;
  bool play(float dt);  // false: the menu has paused it
  void runSteps(float dt);
  void drawBodies();
  void drawKickEffects();
  void drawFireball(float dt);
  void drawTrail(bool on);
  void addTrailDot(Vec2 at);
  void drawShadows();

  Match& match_;
  bool stopped_ = false;
  float frameRemainder_ = 0, stepAccumulator_ = 0;
  Places before_{};
  BySide<float> kickEffectAge_{};  // in steps
  std::vector<TrailDot> trail_;
  std::vector<Sprite*> trailPool_;
  float trailClock_ = 0;
  bool trailWasOn_ = false;
  Vec2 trailFrom_{}, fireballFrom_{};
};
