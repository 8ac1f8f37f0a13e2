#include "StoreSign.h"

#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "engine/Random.h"
#include "ui/Make.h"

StoreSign::StoreSign() : ButtonImage("page/modes/marketSign" + LocalizationManager::getInstance()->getFilenameExtension() + ".png") {
  pictureAnchor({.5f, .05f});
  fitH(getSceneScale() * .26_h);
  holder->add<Sprite>({.at = {0, -.00925_h}, .z = -5, .width = .3_h}, "page/modes/marketShadow.png")->opacity(130);
  addLamps();
  image->scale(image->scale() * 1.025f);
  image->pos({0, -.009_h});
  flicker();
}

void StoreSign::addLamps() {
  const bool feast = delegate()->specialBundleActive;
  const auto addLayer = [this](int z, const char* file) {
    return holder->add<Sprite>({.at = {0, -.005_h}, .z = z, .anchor = image->anchor(), .scale = image->scale().y}, file);
  };
  addLayer(-4, feast ? "specialBundle/marketSign3.png" : "page/modes/marketSign3.png");
  Sprite* lamps = addLayer(-2, feast ? "specialBundle/marketSign2a.png" : "page/modes/marketSign2.png");
  const auto light = [=](bool second) {
    return engine::call([=] {
      if (feast)
        lamps->picture(second ? "specialBundle/marketSign2a.png" : "specialBundle/marketSign2b.png");
      else
        lamps->flip(second);
    });
  };
  lamps->run(forever(sequence(light(false), engine::delay(.5f), light(true), engine::delay(.5f))));
}

void StoreSign::flicker() {
  const auto dim = [this] {
    image->opacity(100);
    run(sequence(engine::delay(.2f + .1f * float(engine::roll(5))), engine::call([this] { image->opacity(255); })));
    flicker();
  };
  run(sequence(engine::delay(1 + .1f * float(engine::roll(50))), engine::call(dim)));
}

void StoreSign::addNewItemBadge() {
  if (std::exchange(hasBadge_, true)) return;
  const float s = getSceneScale();
  Node* badge = holder->add<Node>({.at = {.09_h, s * .195_h}, .z = -10, .name = "newItems"});
  const Sprite* burst = badge->add<Sprite>({.at = {0, .06_h}, .height = .06_h}, "page/modes/marketNew.png");
  const TextStyle style = look(.0325_h).shaded({0, 0, 0, 80}, {.002_h, -.002_h}).within(.7f * burst->box().w);
  addText(badge, {.at = burst->pos() + Vec2{-.0015_h, .0015_h}}, tr("NEW"), style)->turn(2.5f);

  badge->scale({1, 0});
  badge->run(sequence(engine::delay(1), engine::scaleTo(s * 195 / 175, .3f, engine::ease::out(4))));
  badge->run(forever(sequence(engine::moveBy({0, -.005_h}, .4f), engine::moveBy({0, .005_h}, .4f))));
}
