#include "MessageNodeBase.h"

using namespace engine;

MessageNodeBase::MessageNodeBase() {
  container_ = add<Node>();
  card = container_->add<Node>();
}

void MessageNodeBase::createBackgroundWithSingleItem(const char* picture, float height, float width) {
  const Rect ground = card->add<Sprite>({.z = -1, .anchor = corner::topLeft, .width = width, .height = height}, picture)->box();
  maxWidth = ground.w;
  maxHeight = ground.h;
}

void MessageNodeBase::createBackgroundWithParts(Bubble bubble) {
  enum Slice { tail = 1, topEdge, bottomLeft, bottomRight, topLeft, topRight, bottomEdge };
  constexpr Color fills[] = {{57, 31, 65}, {102, 48, 94}, {110, 134, 0}, {134, 32, 18}, {0, 74, 103}, {48, 48, 48}};
  const bool speech = bubble == Bubble::others || bubble == Bubble::own;
  const float c = .02_h;  // the side of a corner
  const float w = maxWidth - (speech ? tailWidth() : 0);
  const float h = maxHeight;

  Node* ground = card->add<Node>({.z = -1});
  auto slice = [&](Slice part, Vec2 at, float width, float height) {
    return ground->add<Sprite>({.at = at, .anchor = corner::topLeft, .width = width, .height = height},
                               sformat("popup/team/wall-item-%i-%i.png", int(bubble), int(part)));
  };
  if (speech) slice(tail, {w, c + tailWidth() - h}, tailWidth(), tailWidth())->flip(true);
  slice(topLeft, {0, 0}, c, c);
  slice(topEdge, {c, 0}, w - 2 * c, c);
  slice(topRight, {w - c, 0}, c, c);
  ground->add<Sprite>({.at = {0, -c}, .anchor = corner::topLeft, .width = w, .height = h - 2 * c}, "empty.png")
      ->tint(fills[int(bubble) - 1]);
  slice(bottomLeft, {0, c - h}, c, c);
  slice(bottomEdge, {c, c - h}, w - 2 * c, c);
  slice(bottomRight, {w - c, c - h}, c, c);
  if (bubble != Bubble::others) return;
  ground->scale({-1, 1});
  ground->pos({maxWidth, 0});
}

void MessageNodeBase::enlarge(float factor) {
  const float k = factor * getSceneScale() * getSceneScale();
  card->scale(k);
  maxWidth *= k;
  maxHeight *= k;
}
