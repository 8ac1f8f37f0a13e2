#include "Ceremony.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "scenes/home/Api.h"
#include "ui/Effects.h"
#include "ui/Make.h"
#include "ui/popups/PopupBase.h"

using namespace engine;

ButtonImage* addRewardButton(PopupBase* popup, Fn tap) {
  const Place place{.at = {0, -.35_h}, .height = 45_u, .name = "getReward"};
  ButtonImage* button = addButton(popup->popup->content, place, "button/orange-150x50.png", tr("Get Reward"), std::move(tap));
  fx::popIn(button);
  fx::glow(button->image);
  sound("perfect.wav");
  return button;
}

void takeTheStage(PopupBase* popup) {
  popup->popup->hasOverlay = false;
  popup->popup->animated = false;
  popup->popup->closableByBackKey = false;
  popup->popup->silent = true;
}

Box* addDarkLayer(Node* in) { return in->add<Box>(Place{.at = {-.5_w, -.5_h}, .z = -10}, Color{0, 0, 0, 225}, frame()); }

void flashAway(Box* darkLayer) {
  darkLayer->z(9999);
  darkLayer->tint(ink::white);
  darkLayer->opacity(255);
  darkLayer->run(fadeTo(0, .15f));
}

Vec2 homeOf(GameManager::RewardKind kind, Vec2 otherwise) {
  if (kind == GameManager::GoldReward) return homeGoldPlace();
  if (kind == GameManager::DiamondReward) return homeDiamondPlace();
  return otherwise;
}

void flyHome(Node* prize, Vec2 to, float seconds, Fn arrived) {
  const auto arrive = [prize, to, arrived] {
    prize->visible(false);
    sound("but3.wav");
    auto* sparks = page()->add<Particles>({.at = frame() / 2 + to, .z = 9999, .scale = .00075_h}, "sizeup.plist");
    sparks->turn(float(roll(360)));
    sparks->start();
    sparks->removeWhenDone();
    fire(arrived);
  };
  prize->stopActions();
  prize->run(sequence(eased(ease::in(2), together(scaleTo(.15f, seconds), moveTo(to, seconds))), call(arrive)));
}

void resumeMenuMusic() {
  if (delegate()->pageState == pages::Splash) return;  // the title has its own
  auto* audio = AudioManager::getInstance();
  audio->stopBackgroundMusic();
  if (delegate()->pageState != pages::Game) audio->playMenuBackgroundMusic();
}
