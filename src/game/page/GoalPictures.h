#pragma once

#include "MatchStage.h"

// One goal as it is drawn: the net behind the players, the post before them, and the marks on the grass.
class GoalPictures {
 public:
  void build(int side, float extraWidth, Node* behind, Node* before);
  void show(float scale, bool special);
  void useLargeStadiumStyle();

 private:
  float outwards_ = 1;
  bool largeStadium_ = false;
  Sprite *net_ = nullptr, *post_ = nullptr;
  Sprite *rearBack_ = nullptr, *mouthBack_ = nullptr, *rearFront_ = nullptr, *mouthFront_ = nullptr;
};
