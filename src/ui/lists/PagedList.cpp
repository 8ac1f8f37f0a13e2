#include "PagedList.h"

#include <cmath>

#include "ui/Effects.h"

void PagedRows::begin(int count, int page, int pages, int ownRow) {
  reset();
  filling.renew();
  window_.clear();
  firstKnown_ = 0;
  endKnown_ = count;
  topPage_ = bottomPage_ = std::max(1, page);
  pages_ = pages;
  asking_ = false;
  pauses_.reset();
  setLimits();

  const float ownInMiddle = (float(ownRow) + .5f) * rowStep + topOffset / 2;
  content->pos({content->pos().x, ownRow < 0 ? minY : std::clamp(ownInMiddle, minY, maxY)});
  firstShown_ = std::clamp(rowAt(viewHeight / 2), 0, count);
  const int end = std::min(count, rowAt(-viewHeight / 2) + 1);
  for (int i = firstShown_; i < end; ++i) {
    window_.push_back(placeRow(i));
    if (unfolds) fx::unfold(window_.back(), i - firstShown_);
  }
}

Node* PagedRows::placeRow(int index) {
  Node* place = content->add<Node>({.at = {0, -(float(index) + .5f) * rowStep}});
  makeRow(place, index);
  return place;
}

int PagedRows::rowAt(float y) const { return int(std::floor((content->pos().y - y) / rowStep)); }

void PagedRows::setLimits() {
  minY = topOffset + viewHeight / 2 + float(firstKnown_) * rowStep;
  maxY = std::max(minY, bottomOffset + float(endKnown_) * rowStep - viewHeight / 2);
}

void PagedRows::update(float dt) {
  CustomScrollNode::update(dt);
  if (firstKnown_ == endKnown_) return;
  moveWindow();
  askIfShort();
}

// Rows in view are made at once. Rows up to half a view outside are made one per frame, and removed when they are a whole view outside.
void PagedRows::moveWindow() {
  auto known = [this](int index) { return std::clamp(index, firstKnown_, endKnown_); };
  auto endShown = [this] { return firstShown_ + int(window_.size()); };
  auto addAbove = [&] { window_.push_front(placeRow(--firstShown_)); };
  auto addBelow = [&] { window_.push_back(placeRow(endShown())); };
  const int top = known(rowAt(viewHeight / 2)), bottom = known(rowAt(-viewHeight / 2) + 1);

  while (!window_.empty() && firstShown_ < rowAt(1.5f * viewHeight)) {
    window_.front()->remove();
    window_.pop_front();
    ++firstShown_;
  }
  while (!window_.empty() && endShown() - 1 > rowAt(-1.5f * viewHeight)) {
    window_.back()->remove();
    window_.pop_back();
  }
  if (window_.empty()) firstShown_ = top;

  if (firstShown_ > known(rowAt(viewHeight))) addAbove();
  if (endShown() < known(rowAt(-viewHeight) + 1)) addBelow();
  while (firstShown_ > top) addAbove();
  while (endShown() < bottom) addBelow();
}

void PagedRows::askIfShort() {
  constexpr int reserve = 4;
  if (asking_) return;
  const bool below = bottomPage_ < pages_ && endKnown_ - (firstShown_ + int(window_.size())) <= reserve;
  const bool above = topPage_ > 1 && firstShown_ - firstKnown_ <= reserve;
  if (!below && !above) return;
  asking_ = true;
  askPage(below ? bottomPage_ + 1 : topPage_ - 1, below);
}

void PagedRows::pageCame(int page, int count, int pages) {
  if (page > bottomPage_) {
    bottomPage_ = page;
    endKnown_ += count;
    pages_ = pages;
  } else {
    topPage_ = page;
    firstKnown_ -= count;
  }
  asking_ = false;
  pauses_.reset();
  setLimits();
}

void PagedRows::pageFailed() {
  engine::after(filling, float(pauses_.next()), [this] { asking_ = false; });
}
