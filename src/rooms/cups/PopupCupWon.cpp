#include "PopupCupWon.h"

#include "Api.h"
#include "core/AudioManager.h"
#include "core/UserSettings.h"
#include "ui/Effects.h"
#include "ui/Make.h"

void PopupCupWon::setUp(int cup) {
  cup_ = cup;
  popup->closableByBackKey = false;
}

void PopupCupWon::build() {
  if (!UserSettings::getInstance()->isMuted()) sound("jackpot.wav");
  content()->scale(getSceneScale() * .9f);
  const Rect ground = content()->add<Sprite>({.z = -1, .height = 1_h}, "popup/zebcup/bgGold.png")->box();
  addButton(content(), {.at = {ground.right() - 10_u, ground.top() - 10_u}, .height = 54_u, .name = "close"}, "popup/zebcup/close.png",
            [this] { close(); });
  const Color shadow{0, 0, 0, 150};
  addText(content(), {.at = {0, .12_h}}, tr("Congratulations"), look(.17_h).shaded(shadow, {.009_h, -.009_h}).within(1.1_h));
  const int reward = ZebCupManager::getInstance()->getRewardForCup(cup_);
  auto* earned = addText(content(), {.at = {0, -.055_h}}, tr("You earned %s gold!", intFormat(reward)),
                         look(.091_h).shaded(shadow, {.006_h, -.006_h}).within(1.2_h));
  fx::throb(earned, 1.35f / 1.4f, 1, .3f);
}
