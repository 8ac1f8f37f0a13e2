#pragma once

#include <array>

#include "core/FPlayerStyle.h"
#include "core/Words.h"

// The seven pictures that a figure is made of, and the nodes that carry them. All are layers of one canvas.
class PlayerFigure {
 public:
  PlayerFigure(Node* actor, bool facesLeft);

  // Each shows its picture uncropped. Call `fit` afterwards, which crops and moves head, mask, glasses and hat to fit each other.
  void setHead(int id);
  void setJersey(int id);
  void setBoots(int id);
  void setHat(int id);
  void setGlasses(int id);
  void setTail(int id);
  void fit();

  const FPlayerStyle& worn() const { return worn_; }
  std::array<Sprite*, 7> parts() const { return {head, mask, jersey, boots, hat, glasses, tail}; }

  const float facing;  // 1 to the right, -1 to the left
  Node* root = nullptr;
  Node* bodyNode = nullptr;  // sways
  Node* headNode = nullptr;  // inside it; nods and wobbles
  Sprite *head = nullptr, *mask = nullptr, *glasses = nullptr, *hat = nullptr;
  Sprite *jersey = nullptr, *boots = nullptr, *tail = nullptr;
  Sprite* shadow = nullptr;  // only in the store and under a clone

 private:
  void crop(Sprite* layer, Rect shares) const;

  FPlayerStyle worn_{.kombin = 0};
};
