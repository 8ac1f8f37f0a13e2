#include "PaintNode.h"

#include "engine/Shapes.h"
#include "ui/ButtonImage.h"
#include "ui/Make.h"

using namespace engine;

PaintNode::PaintNode(Vec2 box, float lineWidth, std::string caption) : box_(box), lineWidth_(lineWidth) {
  showParts(std::move(caption));
  onTouch({.began = [this](const Touch& touch) { return beginStroke(touch); },
           .moved = [this](const Touch& touch) { follow(touch); },
           .ended = [this](const Touch& touch) { endStroke(touch); },
           .cancelled =
               [this](const Touch& touch) {
                 if (mayDraw(touch)) lastPoint_.reset();
               }});
  updates(true);
}

void PaintNode::showParts(std::string caption) {
  glowSprite = add<Sprite>({.width = box_.x, .height = box_.y}, "empty.png");
  glowSprite->blend(Blend::Add);
  glowSprite->opacity(0);
  ink_ = add<Canvas>(int(box_.x), int(box_.y));
  const Vec2 bin = box_ / 2 - Vec2{.05_h, .045_h};
  addButton(this, {.at = bin, .z = 1, .height = .06_h, .name = "wipe"}, "popup/team/delete-sign-button.png", [this] { wipe(); });
  addText(this, {.at = {0, bin.y}, .z = 1}, std::move(caption), look(.04_h, {137, 119, 93}).plain().within(.58f * box_.x));
}

// Only one finger draws at a time, because otherwise lines would run between it and a hand that lies on the pad.
bool PaintNode::mayDraw(const Touch& touch) const { return !lastPoint_ || touch.id == finger_; }

bool PaintNode::beginStroke(const Touch& touch) {
  if (wiping_) return false;
  if (!mayDraw(touch)) return true;
  follow(touch);
  currentPoint_ += {1, 1};  // a tap leaves a dot
  return true;
}

void PaintNode::endStroke(const Touch& touch) {
  if (!mayDraw(touch)) return;
  if (checkTouchInBox(touch)) fire(onStrokeEnded);
  lastPoint_.reset();
}

std::optional<Vec2> PaintNode::checkTouchInBox(const Touch& touch) const {
  const Vec2 p = touch.in(*this) + box_ / 2;
  if (wiping_ || p.x <= 0 || p.y <= 0 || p.x >= box_.x || p.y >= box_.y) return {};
  return p;
}

void PaintNode::follow(const Touch& touch) {
  if (!mayDraw(touch)) return;
  const auto point = checkTouchInBox(touch);
  if (!point) return lastPoint_.reset();
  currentPoint_ = *point;
  if (lastPoint_) return;
  lastPoint_ = point;
  finger_ = touch.id;
  fire(onStrokeBegan);
}

void PaintNode::update(float) {
  if (lastPoint_ && *lastPoint_ != currentPoint_) drawLine();
}

void PaintNode::drawLine() {
  constexpr int segmentsOfASignature = 26;
  const Ref<Shapes> stroke = make<Shapes>();
  stroke->segment(*lastPoint_, currentPoint_, lineWidth_, {51, 46, 28});
  ink_->draw(*stroke);
  ink_->opacity(190);
  lastPoint_ = currentPoint_;
  if (++segmentCount_ == segmentsOfASignature) fire(onSigned);
}

void PaintNode::wipe() {
  wiping_ = true;
  lastPoint_.reset();
  segmentCount_ = 0;
  fire(onCleared);
  ink_->stopActions();
  ink_->run(sequence(fadeTo(0, .15f), call([this] {
                       ink_->clear();
                       wiping_ = false;
                     })));
}
