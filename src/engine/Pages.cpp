#include "Pages.h"

#include "Canvas.h"
#include "engine/draw/Screen.h"
#include "engine/loop/InputRouter.h"

namespace engine {

Pages& Pages::get() {
  static auto* pages = new Pages;
  return *pages;
}

void Pages::open(Vec2 size) {
  size_ = size;
  overlay_ = make<Node>();
  running_ = make<Node>();
  for (auto& root : {overlay_, running_}) {
    root->size(size);
    root->enter();
    root->settle();
  }
}

void Pages::close() {
  next_ = {};
  leave();
  next_ = picture_ = {};
  InputRouter::get().blocked = fading_ = false;
  if (overlay_) {
    overlay_->leave();
    overlay_->exit();
    overlay_->cease();
  }
  overlay_ = {};
}

void Pages::show(Ref<Node> page, float fade) {
  if (!page || page.get() == this->page()) return;
  InputRouter::get().cancelAll();
  InputRouter::get().blocked = true;
  if (next_) {
    next_->cease();
  } else {
    running_->freeze();
  }
  next_ = std::move(page);
  fade_ = fade;
}

void Pages::step(float dt) {
  if (fading_ && !next_) {
    if (!std::exchange(fresh_, false)) left_ -= dt;  // the time that the page took to build does not count
    if (left_ <= 0) return arrive();
    if (picture_) picture_->opacity(int(255 * left_ / fade_));
  }
  while (next_) change();
}

void Pages::change() {
  fading_ = false;
  picture_ = {};
  if (std::exchange(seen_, false) && fade_ > 0) takePicture();
  leave();
  running_ = std::exchange(next_, {});
  running_->size(size_);
  running_->enter();
  if (next_) return;  // the new page has already asked for another one
  if (fade_ > 0) {
    left_ = fade_;
    fading_ = fresh_ = true;
  } else {
    arrive();
  }
}

void Pages::leave() {
  if (!running_) return;
  running_->leave();
  running_->exit();
  running_->cease();
  running_ = {};
}

void Pages::arrive() {
  fading_ = false;
  picture_ = {};
  InputRouter::get().blocked = false;
  running_->settle();
}

void Pages::takePicture() {
  auto picture = make<Canvas>(int(size_.x), int(size_.y));
  picture->draw(*make<Box>(Color{0, 0, 0}, size_));
  picture->draw(*running_);
  picture->pos(size_ / 2);
  picture_ = picture;
}

void Pages::draw(Renderer& r) {
  seen_ = true;
  paintTree(*running_, r);
  if (picture_) paintTree(*picture_, r);
  paintTree(*overlay_, r);
}

}  // namespace engine
