// A pad to sign on with a finger. Its origin is its middle. The drawing is neither stored nor sent.
#pragma once

#include <optional>

#include "core/Words.h"
#include "engine/Canvas.h"

class PaintNode : public Node {
 public:
  PaintNode(Vec2 box, float lineWidth, std::string caption);

  Fn onSigned{};  // once, when there is ink enough
  Fn onCleared{};
  Fn onStrokeBegan{};
  Fn onStrokeEnded{};
  Sprite* glowSprite = nullptr;  // for the owner to pulse

 protected:
  void update(float dt) override;

 private:
  void showParts(std::string caption);
  std::optional<Vec2> checkTouchInBox(const Touch& touch) const;  // the place, from the lower left corner; none outside
  bool mayDraw(const Touch& touch) const;
  bool beginStroke(const Touch& touch);
  void endStroke(const Touch& touch);
  void follow(const Touch& touch);
  void drawLine();
  void wipe();

  Vec2 box_;
  float lineWidth_;
  engine::Canvas* ink_ = nullptr;
  std::optional<Vec2> lastPoint_;  // none while nobody draws a line
  Vec2 currentPoint_{};
  int finger_ = 0;  // that draws the line
  int segmentCount_ = 0;
  bool wiping_ = false;
};
