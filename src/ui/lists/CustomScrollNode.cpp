#include "CustomScrollNode.h"

#include <algorithm>

using namespace engine;

namespace {
float slack() { return .15_h; }     // how far the content may be pulled past its ends
float listNotch() { return .2_h; }  // how far one notch of the mouse wheel scrolls
}  // namespace

CustomScrollNode* CustomScrollNode::init(Ref<Sprite> shape, float top, float bottom) {
  topOffset = top;
  bottomOffset = bottom;
  stencil = shape.get();
  viewWidth = shape->box().w;
  viewHeight = shape->box().h;
  clip_ = add<Clip>(std::move(shape));
  content = clip_->add<Node>();
  onTouch({.began = [this](const Touch& t) { return began(t); },
           .moved = [this](const Touch& t) { moved(t); },
           .ended =
               [this](const Touch& t) {
                 if (t.id != finger_) return;
                 velocity = pending * 10;
                 touching = false;
               }});
  hearWheel([this](float amount, Vec2 at) {
    if (!scrollingEnabled || touching || !stencil->box().contains(toLocal(at))) return;
    const float y = content->pos().y;
    velocity = std::clamp(y + velocity + amount * listNotch(), minY, maxY + 1) - y;  // + 1, because a glide stops just short of its goal
    dragOffset = velocity;
  });
  updates(true);
  return this;
}

void CustomScrollNode::setPriority(int priority) {
  touchLevel(priority);
  itemPriority = priority + 1;
  content->touchLevel(itemPriority);
}

Node* CustomScrollNode::addRow(float height) {
  const float top = rows_.empty() ? 0 : rows_.back().bottom, bottom = top + height;
  Ref<Node> row = make<Node>();
  row->pos({0, -(top + bottom) / 2});
  if (rows_.empty()) calculateLimitsWithHeight(true, 0);
  maxY = endFor(bottom);
  rows_.push_back({row, bottom});
  showRows();
  return row.get();
}

// Only rows near the view are in the tree: the others are not drawn, hear no touches, and their actions sleep.
void CustomScrollNode::showRows() {
  const float edge = .1_h;
  const float top = content->pos().y - viewHeight / 2;  // of the view, measured like a row's bottom
  auto rowAt = [this](float depth) { return size_t(std::ranges::upper_bound(rows_, depth, {}, &Row::bottom) - rows_.begin()); };
  const size_t first = rowAt(top - edge);
  const size_t end = std::min(rows_.size(), rowAt(top + viewHeight + edge) + 1);
  if (first == firstShown_ && end == endShown_) return;
  const size_t firstBefore = std::exchange(firstShown_, first);
  const size_t endBefore = std::exchange(endShown_, end);
  // Checks the list's size each time, because a row that leaves or enters may run code that empties the list.
  for (size_t i = firstBefore; i < std::min(endBefore, rows_.size()); ++i)
    if (i < first || i >= end) rows_[i].node->take();
  for (size_t i = first; i < std::min(end, rows_.size()); ++i)
    if (i < firstBefore || i >= endBefore) content->add(rows_[i].node);
}

void CustomScrollNode::calculateLimits(bool anchorTop) {
  calculateLimitsWithHeight(anchorTop, rows_.empty() ? content->familyBox().h : rows_.back().bottom);
}

void CustomScrollNode::calculateLimitsWithHeight(bool, float contentHeight) {
  minY = topOffset + viewHeight / 2;
  maxY = endFor(contentHeight);
  content->pos({content->pos().x, minY});
}

float CustomScrollNode::endFor(float contentHeight) const { return std::max(minY, bottomOffset + contentHeight - viewHeight / 2); }

void CustomScrollNode::setDisabledSpaceFromTop(float h) {
  disabledTop_ = h;
  clip_->deadBands(disabledTop_, disabledBottom_);
}

void CustomScrollNode::setDisabledSpaceFromBottom(float h) {
  disabledBottom_ = h;
  clip_->deadBands(disabledTop_, disabledBottom_);
}

void CustomScrollNode::reset() {
  rowsCancelled = touching = false;
  pending = lastTouchY_ = velocity = dragOffset = maxY = minY = 0;
  firstShown_ = endShown_ = 0;
  for (const Row& row : std::exchange(rows_, {})) row.node->remove();
  content->removeChildren();
  spinner = nullptr;
  content->pos({});
}

void CustomScrollNode::showLoading() {
  if (!spinner) spinner = content->add<Sprite>({.height = .2_h}, "loading.png");
  spinner->stopActions();
  spinner->run(forever(turnBy(120, .2f)));
  spinner->visible(true);
}

void CustomScrollNode::hideLoading() {
  if (!spinner) return;
  spinner->stopActions();
  spinner->visible(false);
}

void CustomScrollNode::focusToItem(float offset, bool animated, Fn done) {
  constexpr int focusing = 100;
  const Vec2 target{content->pos().x, .32f * topOffset - offset};
  if (!animated) {
    content->pos(target);
    return fire(done);
  }
  const float s = std::min(.5f, std::abs(content->pos().y - target.y) / 1_h);
  content->run(sequence(moveTo(target, s, ease::circOut), call([done] { fire(done); })), focusing);
}

void CustomScrollNode::cancelTouch() { content->dropTouches(); }

bool CustomScrollNode::began(const Touch& touch) {
  const Vec2 p = touch.in(*this);
  const Rect view = stencil->box();
  const bool inside = p.x >= view.x && p.x <= view.right() && p.y < view.top() - disabledTop_ && p.y > view.y + disabledBottom_;
  if (!inside || !scrollingEnabled) return false;
  touching = true;
  finger_ = touch.id;  // a second finger takes over
  rowsCancelled = false;
  pending = dragOffset = dragDistance = 0;
  lastTouchY_ = p.y;
  return true;
}

void CustomScrollNode::moved(const Touch& touch) {
  if (!scrollingEnabled) touching = false;
  if (!touching || touch.id != finger_) return;
  const float y = touch.in(*this).y, d = y - lastTouchY_;
  dragOffset += d;
  pending += d;
  dragDistance += std::abs(d);
  lastTouchY_ = y;
}

void CustomScrollNode::update(float dt) {
  if (scrollingEnabled) {
    const float n = frames(dt);
    if (touching)
      follow(n);
    else
      glide(n);
  }
  showRows();
  if (scrollingEnabled) triggers();
}

void CustomScrollNode::follow(float n) {
  const float y = content->pos().y + spend(pending, .5f, n);
  content->pos({content->pos().x, std::clamp(y, minY - slack(), maxY + slack())});
  if (rowsCancelled || dragDistance <= .025_h) return;
  rowsCancelled = true;
  cancelTouch();
}

void CustomScrollNode::glide(float n) {
  float y = content->pos().y;
  if (y < minY - slack() || y > maxY + slack()) {
    velocity = 0;
    y = std::clamp(y, minY - slack(), maxY + slack());
  } else {
    y += spend(velocity, .95f, n);
  }
  const float rest = std::clamp(y, minY, maxY);
  approach(y, rest, .8f, n);
  if (std::abs(y - rest) < .01f) y = rest;
  if (y != content->pos().y) content->pos({content->pos().x, y});
}

void CustomScrollNode::triggers() {
  if (atEnd) {
    if (dragOffset >= -.13_h) return;
    atEnd = false;
    fire(scrollBegin_, this);
  } else if (dragOffset > .13_h || content->pos().y >= maxY) {
    atEnd = true;
    dragOffset = std::max(dragOffset, 0.f);  // or the last drag would count as a new pull down
    fire(scrollEnd_, this);
  }
}
