#pragma once

#include <array>

#include "Api.h"

// The right side of the skills page: the player's figure on its podium, and the props it trains with.
class SkillStage : public Node {
 public:
  SkillStage();
  void train(SkillType skill, bool propsAtOnce);
  void rest();

 private:
  class PlayerActor* newFigure();
  void setPracticeItems(bool show, float seconds);

  Vec2 place_{};
  Node* platform_ = nullptr;
  std::array<Node*, 2> practiceItems_{};
};

void showFireworks(Node* in);
