#include "StakePot.h"

#include <algorithm>

#include "Vault.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "game/stadium/Stadium.h"
#include "ui/Make.h"

namespace {
constexpr int potSteps = 20;
constexpr float framesAStep = 6;
}  // namespace

StakePot::StakePot()
    : stake_(delegate()->match.entryPrice),
      pot_(delegate()->match.prizeAtStart),
      potRemaining_(pot_),
      stakeStep_(stake_ / potSteps),
      potStep_(std::max(1, pot_ / potSteps)) {
  flash_ = add<Node>();
  flash_->add<Sprite>({.height = 250_u}, "popup/searchmatch/goldFlash.png");
  flares_ = add<Node>({.scale = 3.5f, .hidden = true});
  for (int i = 0; i < 4; ++i)
    flares_->add<Sprite>({.anchor = engine::corner::left, .height = 150_u}, "popup/searchmatch/goldFlare.png")->turn(90.f * float(i));
  stakes_ = {addStake(true), addStake(false)};
  showStakes();
  for (Node*& coin : coins_) {
    coin = add<Node>({.hidden = true});
    coin->add<Sprite>({.height = 36_u}, "page/purchase/goldParticle.png");
  }
  vault = add<Vault>({.at = {0, -15_u}});
  updates(true);
}

Node* StakePot::addStake(bool user) {
  const float outward = user ? -1 : 1;
  auto* stake = add<Node>({.at = {outward * 460_u, -140_u}, .hidden = true});
  stake->add<Sprite>({.height = 25.5_u}, delegate()->match.entryInDiamonds ? "page/main/diamond.png" : "page/main/altin.png")->flip(!user);
  stakeLabels_[!user] = addText(stake, {.at = {-outward * 8_u, 1_u}}, "", look(12_u, ink::white, "forcetogrobold").within(.15_h));
  return stake;
}

void StakePot::showStakes() {
  for (Label* label : stakeLabels_) label->text(intFormat(stake_));
}

void StakePot::slideStakes(float x) {
  stakes_[0]->run(engine::moveTo({-x, stakes_[0]->pos().y}, .4f));
  stakes_[1]->run(engine::moveTo({x, stakes_[1]->pos().y}, .4f));
}

void StakePot::collect() {
  for (Node* stake : stakes_) stake->visible(true);
  slideStakes(160_u);
  engine::after(alive, 1, [this] {
    transferRunning_ = true;
    vault->heap->visible(true);
  });
}

void StakePot::removeGlow() {
  if (flash_) std::exchange(flash_, nullptr)->remove();
  if (flares_) std::exchange(flares_, nullptr)->remove();
}

void StakePot::update(float dt) {
  const float k = engine::frames(dt);
  if (flash_) breathe(k);
  if (transferRunning_) transfer(k);
}

void StakePot::breathe(float k) {
  constexpr float fastest = .003f, push = .0002f;
  flashSpeed_ = std::clamp(flashSpeed_ + (flashGrowing_ ? push : -push) * k, -fastest, fastest);
  const float size = flash_->scale().x + flashSpeed_ * k;
  flash_->scale(size);
  if (size > 1.25f) flashGrowing_ = false;
  if (size < .75f) flashGrowing_ = true;
}

void StakePot::transfer(float k) {
  for (Node* coin : coins_) {
    if (!coin->visible()) continue;
    float size = coin->scale().x;
    engine::approach(size, 1, .5f, k);
    coin->scale(size);
    coin->pos(coin->pos() * std::pow(.775f, k));
    coin->visible(std::abs(coin->pos().x) >= 1_u);
  }
  float size = vault->heap->scale().x;
  engine::approach(size, 1, .97f, k);
  vault->heap->scale(size);

  transferStepClock += k;
  if (transferStepClock < framesAStep) return;
  transferStepClock -= framesAStep;
  transferStep();
}

void StakePot::transferStep() {
  ++steps_;
  if (steps_ % 2 == 0) {
    for (int i = 0; i < 2; ++i) {
      coins_[i]->visible(true);
      coins_[i]->scale(.5f);
      coins_[i]->pos(stakes_[i]->pos() + Vec2{i == 0 ? -30_u : 30_u, 0});
    }
    sound("gather.wav");
  }
  stake_ -= stakeStep_;
  potRemaining_ -= potStep_;
  if (stake_ < 1 || potRemaining_ < 1) endTransfer();
  vault->showAmount(pot_ - potRemaining_);
  showStakes();
}

void StakePot::endTransfer() {
  playAmbient();
  potRemaining_ = stake_ = 0;
  transferRunning_ = false;
  for (Node* coin : coins_) coin->visible(false);
  engine::after(alive, 1, [this] { putStakesAway(); });
  if (!flares_) return;
  flares_->visible(true);
  flares_->run(engine::forever(engine::turnBy(engine::roll(2) ? -30 : 30, 1)));
  for (Node* flare : flares_->children()) {
    flare->opacity(0);
    flare->run(engine::fadeTo(255, 17 / 60.f));
  }
}

void StakePot::putStakesAway() {
  sound("popupOpen.wav");
  slideStakes(460_u);
  if (delegate()->match.bonusMatchFactor == 1) return;
  vault->showAmount(delegate()->match.prize);
  vault->counter->scale(1.75f);
  vault->counter->run(engine::scaleTo(1, .5f));
  sound("correct.wav");
}
