#include "Vault.h"

#include "ui/Make.h"

namespace {
constexpr float vaultScale = .75f;
}

Vault::Vault() {
  constexpr const char* sheet = "popup/searchmatch/forGoldBank.png";
  scale(.1f);
  heap = add<Node>({.at = {0, 25_u}, .scale = .1f, .hidden = true});
  heap->add<Sprite>({.height = 150_u}, Art{sheet, {140, 0, 194, 150}});
  door_ = add<Sprite>({.height = 150_u}, Art{sheet, {0, 0, 135, 150}});
  door_->opacity(0);
  counter = addText(this, {.at = {0, -50_u}}, "VS", look(20_u, {255, 182, 0}, "forcetogrobold").within(95_u));
  counter->opacity(0);
}

void Vault::appear() {
  run(engine::scaleTo(vaultScale, .3f));
  door_->run(engine::fadeTo(255, .3f));
  counter->run(engine::fadeTo(255, .3f));
}

void Vault::standFull() {
  scale(vaultScale);
  door_->opacity(255);
  counter->opacity(255);
  heap->scale(1);
  heap->visible(true);
}

void Vault::showMultiplier(int factor) {
  add<Sprite>({.at = {.005_h, .0575_h}, .height = .22_h}, "popup/searchmatch/emptyGold.png");
  const std::string picture = sformat("popup/searchmatch/times%i.png", factor == 2 || factor == 3 ? factor : 4);
  auto* times = add<Sprite>({.at = {0, .0675_h}, .height = .08_h}, picture);
  const float size = times->scale().x;
  times->run(engine::forever(engine::sequence(engine::scaleTo(1.5f * size, .2f), engine::scaleTo(size, .2f))));
}
