#include "PotPour.h"

#include <algorithm>
#include <cmath>

#include "EndView.h"
#include "core/AudioManager.h"
#include "engine/App.h"
#include "game/figure/PlayerActor.h"
#include "ui/Make.h"

namespace {

constexpr float framesPerCoin = 10;
constexpr float framesAfterLastCoin = 100;
constexpr const char* vaultSheet = "popup/searchmatch/forGoldBank.png";

Vec2 vaultPlace() { return {0, 140_u}; }

}  // namespace

PotPour::PotPour(EndView& view, bool diamonds, Fn done) : view_(view), done_(std::move(done)), potLeft_(view.pot.amount) {
  Node* bank = add<Node>({.at = vaultPlace()});
  heap_ = bank->add<Node>({.at = {0, 25_u}})->add<Sprite>({.height = 150_u}, Art(vaultSheet, {140, 0, 190, 150}));
  bank->add<Sprite>({.height = 150_u}, Art(vaultSheet, {0, 0, 135, 150}));
  potLabel_ = addText(bank, {.at = {0, -50_u}}, intFormat(potLeft_), look(20_u, {255, 182, 0}).within(100_u));
  coin_ = add<Sprite>({.hidden = true}, diamonds ? "page/store/diamond.png" : "page/purchase/goldParticle.png");

  view.figuresGroup->pos({0, -80_u});
  view.content->visible(false);
  view.background->visible(false);
  updates(true);
}

void PotPour::update(float dt) {
  const float k = engine::frames(dt);
  clock_ += k;
  if (potLeft_ > 0 && clock_ > framesPerCoin - 1) releaseCoin();
  if (potLeft_ == 0 && clock_ > framesAfterLastCoin) return finish();

  const float poured = 1 - float(potLeft_) / float(view_.pot.amount);
  engine::approach(heapSize_, 1 - poured * .65f, .5f, k);
  heap_->parent()->scale(heapSize_);
  if (coin_->visible()) moveCoin(k);
}

void PotPour::releaseCoin() {
  clock_ -= framesPerCoin;  // not set to 0, so that the coins keep their rhythm at any frame rate
  ++coinsReleased_;
  potLeft_ = std::max(potLeft_ - view_.pot.step, 0);
  potLabel_->text(intFormat(potLeft_));
  coin_->pos(vaultPlace() + Vec2{0, 20_u});
  coin_->fitHeight(72_u);
  coin_->visible(true);
  sound("gather.wav");
}

void PotPour::moveCoin(float frames) {
  constexpr float keep = .775f;
  const EndRecord& record = view_.record;
  const bool toOwn = record.potIsOwn() || (record.potIsShared() && coinsReleased_ % 2 == 0);
  const Vec2 target = toOwn ? view_.own.figure->pos() - Vec2{10_u, 0} : view_.opponent.figure->pos() + Vec2{10_u, 0};
  Vec2 at = coin_->pos();
  float size = coin_->scale().x;
  engine::approach(at.x, target.x, keep, frames);
  engine::approach(at.y, target.y, keep, frames);
  engine::approach(size, 32_u / coin_->size().y, keep, frames);
  coin_->pos(at);
  coin_->scale(size);
  if (std::abs(target.x - at.x) >= 10_u) return;

  coin_->visible(false);
  if (potLeft_ > 0) return;
  if (record.potIsOwn())
    sound("forGoldWin.wav");
  else if (!record.potIsShared())
    sound("forGoldLose.wav");
}

void PotPour::finish() {
  view_.figuresGroup->pos({0, -24_u});
  view_.content->visible(true);
  view_.background->visible(true);
  sound("popupOpen.wav");
  remove();
  engine::fire(done_);
}
