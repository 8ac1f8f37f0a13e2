// A cup's ladder: a track of numbered steps with a rival below each, the player's figure above the current one, and the
// trophy at its end. Only the steps near the screen exist, so its length costs nothing.
#pragma once

#include <map>

#include "game/figure/Api.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;
class SlideStrip;

class PopupCupMatches : public PopupBase {
 public:
  void setUp(int cup);
  static bool isActive();

 private:
  void build() override;
  void step(float dt) override;
  void addGround();
  void addPrize();
  void addPlayer();
  void createOpponents();  // and takes away those that are far off
  void removeLevelsOutside(int first, int last);
  void addStep(Node* in, int level);
  void addRival(Node* in, int level);
  void addScore(Node* in, int level);
  void walkOn();
  void arrive();
  void gotoMatch(int level);
  void replayMatch(int level);
  void setLeaving(bool on);
  bool isNext(int level) const { return level == playedLevels_; }

  int cup_ = 0, levels_ = 0;
  int playedLevels_ = 0;
  int currentLevel_ = 0;    // the next to win, or the last when all are won
  bool advancing_ = false;  // the figure is still on its way to it
  bool leaving_ = false;
  int removedCount_ = 0;
  SlideStrip* strip_ = nullptr;
  Node* playerHolder_ = nullptr;
  std::map<int, Node*> levelNodes_;

  // What changes when the figure arrives.
  engine::Weak<Node> openedStep_, playMarker_, lastScore_;
  engine::Weak<PlayerActor> nextRival_;
};
