#include "PopupSkipWaiting.h"

#include <algorithm>

#include "SkillWords.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "game/figure/PlayerActor.h"
#include "ui/Counters.h"
#include "ui/Make.h"

void PopupSkipWaiting::setUp(SkillType skill, Variant variant, Fn chosen) {
  skill_ = skill;
  waiting_ = variant == Variant::Waiting;
  chosen_ = std::move(chosen);
}

void PopupSkipWaiting::build() {
  Node* in = content();
  const Rect panel = in->add<Sprite>({.z = -1, .height = .665_h}, "popup/com/bg-720x300.png")->box();
  in->scale(std::min(1.f, .94_w / panel.w));
  const SkillWords words = SkillWords::of(skill_);
  addText(in, {.at = {.1f * panel.w, .32f * panel.h}}, waiting_ ? tr("Upgrading Power...") : words.upgradeTitle,
          look(25_u, ink::gold).within(.68f * panel.w));
  addButton(in, {.at = {.48f * panel.w, .46f * panel.h}, .height = 43_u}, "button/close.png", [this] { close(); });

  auto* figure = in->add<Node>({.at = {-.34f * panel.w, -.06f * panel.h}, .scale = .0025_h})->add<PlayerActor>()->init(0, false);
  figure->setStyle(UserSettings::getInstance()->getStyle());
  figure->animateForSkill(skill_);

  if (waiting_) {
    addMessage(in, {.at = {.1f * panel.w, .08f * panel.h}}, tr("Get ready. Once the upgrade has finished, you will become stronger!"), 13_u,
               {.65f * panel.w, .22f * panel.h});
    addCountdown(panel);
  } else {
    addMessage(in, {.at = {.1f * panel.w, -.05f * panel.h}}, words.explanation, 13_u, {.65f * panel.w, .48f * panel.h});
  }
  addAction(panel);
}

void PopupSkipWaiting::addCountdown(Rect panel) {
  addText(content(), {.at = {.1f * panel.w, -.1f * panel.h}}, tr("Ready In"), look(13_u).within(.4f * panel.w));
  auto* time = addText(content(), {.at = {.1f * panel.w, -.21f * panel.h}}, "",
                       look(20_u, ink::gold, "forcetogrobold").shaded({0, 0, 0, 80}, {0, -.003_h}));
  const auto end = engine::Deadline::in(PlayerSkillManager::getInstance()->getRemainingTimeSecondsForSkill(skill_));
  const auto closeSoon = [this] { engine::after(alive, 1, [this] { close(); }); };
  countdown(time, end, 0, closeSoon, true);
}

void PopupSkipWaiting::addAction(Rect panel) {
  auto* button = addButton(content(), {.at = {0, -.46f * panel.h}, .height = .2f * panel.h, .name = "skillAction"},
                           waiting_ ? "button/yellow-long.png" : "button/green-long.png",
                           waiting_ ? SkillWords::upgradeNow(skill_) : tr("Start Upgrading"), [this] {
                             close();
                             engine::fire(chosen_);
                           });
  button->labelFitH(.38f * button->size().y);
  button->label->maxWidth(.7f * button->size().x);
  if (!waiting_) return;
  auto* diamond = button->holder->add<Sprite>({.anchor = engine::corner::left, .height = .04_h}, "page/purchase/diamond.png");
  const float gap = 2_u;
  button->setLabelOffset({-(diamond->box().w + gap) / 2, button->size().y / 20});
  diamond->pos({button->label->box().right() + gap, button->size().y / 20});
}
