#include "WheelPrize.h"

#include "FortuneWheelWeekNode.h"
#include "WheelService.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "progress/prizes/Ceremony.h"
#include "ui/ButtonImage.h"
#include "ui/Effects.h"

using namespace engine;

WheelPrize::WheelPrize(Stage stage, Prize prize, Fn collected) : stage_(stage), prize_(std::move(prize)), collected_(std::move(collected)) {
  item_ = add<PrizeNode>(Place{.at = {0, .08_h}}, prize_, false);
  item_->grow();
  run(sequence(stage_.weekStrip ? weekBonus() : delay(1.5f), delay(.5f),
               call([this] { button_ = addRewardButton(stage_.popup, [this] { collect(); }); })));
}

Action WheelPrize::weekBonus() {
  const auto raise = [this] {
    AudioManager::getInstance()->playPopupOpenSound();
    weekStripRaised = true;
  };
  const auto flash = [this] {
    sound("correct.wav");
    stage_.weekStrip->flash();
  };
  return sequence(delay(2), call(raise), delay(1), call(flash), delay(1), call([this] { addBonus(); }),  //
                  delay(1), call([this] { weekStripRaised = false; }));
}

void WheelPrize::addBonus() {
  Label* label = item_->valueLabel;
  if (!label) return;
  const Rect words = label->box();
  Node* note = item_->add<Node>({.at = {words.right() + .3f * words.h, words.center().y + .6f * words.h}, .scale = 0});
  note->add<Sprite>({.anchor = {0, .75f}, .height = .6f * words.h}, stage_.weekStrip->todaysPicture());
  note->run(sequence(scaleTo(1, .25f), delay(1), scaleTo(0, .05f)));
  sound("bonusRise3.wav");
  fx::jump(label, 1.5f);

  const int64_t extra = stage_.weekStrip->extraOn(prize_.value);
  for (int fifths = 1; fifths <= 5; ++fifths) {
    const int sum = prize_.value + int(extra * fifths / 5);
    label->run(sequence(delay(.05f * float(fifths - 1)), call([label, sum] { label->text(intFormat(sum)); })));
  }
}

void WheelPrize::collect() {
  item_->caption->run(fadeTo(0, .05f));
  button_->visible(false);
  sound("correct.wav");
  flashAway(stage_.dimLayer);
  const bool home = delegate()->pageState == pages::Modes;
  if (home)
    flyHome(item_, flightTarget(), .3f, [] { GameManager::fetchProfileData(); });
  else
    item_->visible(false);
  run(sequence(delay(home ? 1.25f : .95f), call(collected_)));
}

Vec2 WheelPrize::flightTarget() const {
  if (item_->kind != GameManager::SpinReward) return homeOf(item_->kind, {.35_w, .05_h});
  if (const FortuneWheelButton* button = WheelService::get().activeButton.get()) return toLocal(button->toScreen({}));
  const float s = getSceneScale();
  return {.5_w - (.08_h + .375_h * s) * s, .5_h - .085_h * s};
}
