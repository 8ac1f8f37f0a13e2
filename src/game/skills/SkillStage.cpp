#include "SkillStage.h"

#include <memory>

#include "core/AudioManager.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/figure/PlayerActor.h"
#include "game/figure/PlayerActorPlatform.h"

using namespace engine;

SkillStage::SkillStage() {
  const float s = getSceneScale();
  const bool narrow = s < 1;
  place_ = {.32_w + (narrow ? .03_h : 0), -.32_h};
  practiceItems_ = {add<Node>({.at = place_ - (narrow ? Vec2{.145_h, .085_h} : Vec2{.27_h, 0}), .z = 15}),
                    add<Node>({.at = place_ + Vec2{narrow ? .1_h : .18_h, .15_h}, .z = 5})};
  practiceItems_[0]->add<Sprite>({.height = .18_h}, "popup/playerSkills/practiceItem1.png");
  practiceItems_[1]->add<Sprite>({.height = .25_h * s}, "popup/playerSkills/practiceItem2.png");
  setPracticeItems(false, 0);
}

// A new one each time: it ends whatever the old one was doing, and has the size of the new level.
PlayerActor* SkillStage::newFigure() {
  if (platform_) platform_->remove();
  const float s = getSceneScale();
  auto* platform = add<PlayerActorPlatform>({.at = place_, .z = 10, .scale = s * s * s});
  platform_ = platform;
  platform->figure->scale(platform->figure->scale() * Vec2{-1, 1});
  return platform->figure;
}

void SkillStage::train(SkillType skill, bool propsAtOnce) {
  newFigure()->animateForSkill(skill);
  setPracticeItems(true, propsAtOnce ? 0 : .25f);
}

void SkillStage::rest() {
  newFigure()->animateForStore(true);
  setPracticeItems(false, .25f);
}

void SkillStage::setPracticeItems(bool show, float seconds) {
  const float size = show ? 1 : 0;
  const int opacity = show ? 255 : 0;
  for (Node* item : practiceItems_) {
    item->stopActions();
    if (seconds > 0) {
      item->run(scaleTo(size, seconds, ease::out(2)));
      setCascadeOpacityWithAction(item, opacity, seconds);
    } else {
      item->scale(size);
      setCascadeOpacity(item, opacity);
    }
  }
}

namespace {

Color anyFireworkColor(uint8_t alpha) { return {uint8_t(roll(255)), uint8_t(roll(255)), uint8_t(roll(255)), alpha}; }

void createFirework(Node* in, Vec2& last) {
  Vec2 at = last;
  while (distance(at, last) < .25_h) at = {-.4_w + float(roll(80)) * .01_w, .2_h + float(roll(27)) * .01_h};
  last = at;
  auto* firework = in->add<Particles>({.at = at, .scale = .001_h}, "firework.plist");
  firework->emitter().startColor = anyFireworkColor(255);
  firework->emitter().endColor = anyFireworkColor(128);
  firework->start();
  firework->removeWhenDone();
  sound(sformat("sfx_fireworks_explode_0%d.wav", roll(3) + 1));
}

}  // namespace

void showFireworks(Node* in) {
  auto last = std::make_shared<Vec2>();
  for (int i = 0; i < 10; ++i) after(in->alive, float(roll(35)) / 10, [in, last] { createFirework(in, *last); });
}
