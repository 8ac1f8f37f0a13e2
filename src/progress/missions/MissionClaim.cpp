#include "MissionClaim.h"

#include <algorithm>

#include "core/AudioManager.h"
#include "core/GameManager.h"
#include "core/Sums.h"
#include "core/UserSettings.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/Make.h"

using namespace engine;

MissionClaim::MissionClaim(Plan plan) : plan_(std::move(plan)), shown_(balance()) {
  const char* picture = plan_.diamonds ? "page/store/bg-diamond.png" : "page/store/bg-gold-new.png";
  counter_ = addButton(this, {.height = 47.5_u}, picture, intFormat(shown_), {});
  counter_->disable();
  counter_->label->style(look(12_u, ink::white, "forcetogrobold").within(52_u));
  counter_->setLabelOffset({9.5_u, -7.225_u});

  const float height = counter_->size().y;
  counter_->pos({0, .5_h + .5f * height});
  counter_->run(sequence(moveTo({0, .5_h - .35f * height}, .4f, ease::backOut), delay(.2f), call([this] { launch(); })));
}

int MissionClaim::balance() const {
  const auto& user = *UserSettings::getInstance();
  return plan_.diamonds ? user.getDiamond() : user.getGold();
}

void MissionClaim::launch() {
  fx::jump(plan_.from);
  sound("bonusRise3.wav");
  const auto allLanded = [this] {
    if (plan_.diamonds) sound("dramaticBonus.wav");
    run(sequence(delay(.25f), call([this] { leave(); })));
  };
  fly(this, {.picture = plan_.diamonds ? "page/store/diamond.png" : "page/purchase/goldParticle.png",
             .from = toLocal(plan_.from->toScreen({})),
             .to = counter_->pos() + Vec2{-.11_h, -.024_h},
             .coins = 10,
             .amount = plan_.amount,
             .every = .14f,
             .landed = [this](int part) { credit(part); },
             .done = allLanded,
             .launched = [] { sound("gather.wav"); },
             .height = .115_h});
}

void MissionClaim::credit(int part) {
  sound("but3.wav");
  shown_ = saturatedSum(shown_, part);
  counter_->setText(intFormat(shown_));
  if (balance() >= shown_) return;  // the server's new balance has come already
  auto& user = *UserSettings::getInstance();
  if (plan_.diamonds)
    user.setDiamond(shown_);
  else
    user.setGold(shown_);
}

void MissionClaim::leave() {
  fire(plan_.landed);
  GameManager::fetchProfileData();
  const Action slideOut = sequence(moveTo({0, .5_h + .5f * counter_->size().y}, .4f, ease::backIn), delay(.2f));
  counter_->run(sequence(plan_.diamonds ? delay(.9f) : slideOut, call([this] {
                           remove();
                           fire(plan_.over);
                         })));
}
