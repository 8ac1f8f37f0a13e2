#include "BagReveal.h"

#include "core/AudioManager.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "progress/prizes/Ceremony.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

BagReveal::BagReveal() { takeTheStage(this); }

void BagReveal::build() {
  AudioManager::getInstance()->stopBackgroundMusic();
  AudioManager::getInstance()->playBackgroundMusic("ambient4.mp3", .4f);
  darkLayer_ = addDarkLayer(content());
  bag_ = addBag();
  bag_->noTapSound = true;
  bag_->onPressFilter([this](ButtonImage*) { return tapReady && items_.size() < prizes.size(); });
  bag_->onTap([this](ButtonImage*) { tapped(); });
  prizeLayer_ = content()->add<Node>();
  hand_ = content()->add<Sprite>({.at = {.25_h, -.4_h}, .anchor = corner::left, .height = 90_u}, "popup/fortuneWheel/hand.png");
  hand_->turn(-110);
  hand_->opacity(0);
  bag_->run(sequence(delay(.26f), call([this] {
                       tapReady = true;
                       fx::throb(bag_, 1, 1.08f, .16f);
                       createHandAnimation();
                     })));
}

void BagReveal::createHandAnimation() {
  hand_->stopActions();
  hand_->fitHeight(90_u);
  const Vec2 full = hand_->scale();
  const Action tap = sequence(delay(.3f), scaleTo(full * .8f, .2f), delay(.05f), scaleTo(full, .2f), delay(.7f));
  hand_->run(fadeTo(0, .2f));
  hand_->run(forever(sequence(delay(3), fadeTo(255, .2f), repeat(3, tap), fadeTo(0, .2f))));
}

void BagReveal::step(float dt) {
  if (!flares_) return;
  approach(flareSpeed, 1, .9f, frames(dt));
  flares_->turn(flares_->turn() + frames(dt) * flareDirection_ * flareSpeed);
}

void BagReveal::tapped() {
  createHandAnimation();
  if (std::exchange(opened_, true))
    pullItem();
  else
    openBag();
}

void BagReveal::openBag() {
  flareDirection_ = roll(2) ? -1 : 1;
  flares_ = content()->add<Node>({.at = bag_->pos(), .z = -1});
  const auto fadeIn = [](Sprite* light, int opacity) {
    light->opacity(0);
    light->run(fadeTo(opacity, .5f));
  };
  fadeIn(flares_->add<Sprite>({.height = 300_u}, "popup/searchmatch/goldFlash.png"), 200);
  for (int i = 0; i < 4; ++i) {
    Sprite* ray = flares_->add<Sprite>({.anchor = corner::left, .height = 1_h}, "popup/searchmatch/goldFlare.png");
    ray->turn(90.f * float(i));
    fadeIn(ray, 75);
  }
  for (int i = 0; i < 2; ++i) sound("bagZip.wav");
  showBagOpen();
}

void BagReveal::pullItem() {
  tapReady = false;
  items_.push_back(newItem(prizeLayer_->add<Node>({.at = {0, bag_->pos().y + .065_h}, .scale = .2f}), items_.size()));
  if (items_.size() < prizes.size()) return;
  bag_->stopActions();
  hand_->stopActions();
  hand_->run(fadeTo(0, .2f));
  bagImage()->run(tintTo({75, 75, 75}, .5f));
  after(alive, 1, [this] { offerReward(); });
}

void BagReveal::offerReward() {
  bag_->run(scaleTo(0, .15f, ease::out(3)));
  ButtonImage* button = addRewardButton(this, {});
  button->pos(bag_->pos());
  button->onTap([this](ButtonImage* tapped) { collect(tapped); });
}

void BagReveal::collect(ButtonImage* button) {
  const Curve swing = ease::inOut(3);
  button->disable();
  button->image->stopActions();
  button->image->run(tintTo({50, 50, 50}, .5f));
  button->run(moveBy({0, -.5_h}, .75f, swing));
  flares_->run(moveBy({0, -.4_h}, .75f, swing));
  prizeLayer_->run(moveTo({0, -.2_h}, .75f, swing));
  prizeLayer_->run(scaleTo(1.35f, 4, ease::in(3)));
  after(alive, .12f, [] { sound("dramaticBonus.wav"); });
  after(alive, 1.25f, [this] { sendHome(); });
}

void BagReveal::sendHome() {
  std::exchange(flares_, nullptr)->remove();
  flashAway(darkLayer_);
  prizeLayer_->stopActions();
  prizeLayer_->run(eased(ease::in(2), together(scaleTo(1, .3f), moveTo({}, .3f))));
  float seconds = .3f;
  for (const Item& item : items_) {
    if (item.caption) item.caption->run(fadeTo(0, .1f));
    flyHome(item.holder, homeOf(item.kind, {.35_w, .05_h}), seconds, [this] { itemArrived(); });
    seconds += .12f;
  }
  prizeLayer_->run(sequence(delay(.56f), call([this] {
                              allArrived();
                              close();
                            })));
}
