// The landscape behind the home page, at the hour of the day, with cameras flashing in its stadium.
#pragma once

#include "core/Words.h"

class HomeBackdrop : public Node {
 public:
  HomeBackdrop();
  Vec2 boardAt() const { return boardAt_; }  // the middle of the board for the online count

 private:
  Sprite* addLayer(Place place, const std::string& file);
  void animateStadiumFlash();
  void draw(engine::Renderer&) override { seen_ = true; }
  void update(float dt) override;
  void flatten();

  Node* layers_ = nullptr;
  Sprite* flash_ = nullptr;
  Vec2 boardAt_{};
  bool seen_ = false;
};
