#include "PrizeNode.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "store/catalogue/Api.h"
#include "ui/Make.h"

TextStyle amountLook(float size) { return look(size, {254, 222, 50}).shaded({111, 53, 14}, {1_u, -1_u}).within(.8_h); }

void takeUnseen(const Prize& prize) {
  const bool fetchedAnyway = delegate()->pageState == pages::Splash;
  if (!fetchedAnyway) GameManager::fetchDataForReward(prize.type, prize.value);
}

Node* addPrizePicture(Node* in, Vec2 at, const Prize& prize, float height) {
  if (prize.type == "gold") return in->add<Sprite>({.at = at, .height = height}, "page/store/goldBig.png");
  if (prize.type == "diamond") return in->add<Sprite>({.at = at, .height = height}, "page/store/diamondBig.png");
  Node* picture = addItemPicture(in, prize.type, prize.value, height);
  picture->pos(at);
  return picture;
}

void addPriceTag(Node* in, const Prize& wearable) {
  const int price = QXAssetManager::getInstance()->getPrice(wearable.type, wearable.value);
  if (price <= 0 || wearable.type == "kuyruk") return;
  const float height = .22_h;
  Node* tag = in->add<Node>({.at = {.13_h, .09_h}});
  tag->add<Sprite>({.height = height}, "page/store/label2.png");
  addText(tag, {.at = {0, .29f * height}}, intFormat(price), look(8.5_u, {0, 0, 0}, "forcetogrobold").plain().within(.5f * height))
      ->turn(-29);
}

PrizeNode::PrizeNode(const Prize& prize, bool withDuration) : kind(GameManager::fetchDataForReward(prize.type, prize.value)) {
  if (kind == GameManager::SuperPowerReward) {
    addPower(prize);
  } else if (kind == GameManager::BoosterReward && withDuration && prize.value > 0) {
    addBooster(prize);
  } else if (kind == GameManager::CosmeticReward) {
    addCosmetic(prize);
  } else {
    addPrizePicture(this, {0, .075_h}, prize, .3_h);
    Label* words = addText(this, {.at = {0, -.125_h}}, itemCaption(prize.type, prize.value), amountLook());
    caption = words;
    if (kind <= GameManager::SpinReward) valueLabel = words;
  }
}

void PrizeNode::addPower(const Prize& prize) {
  addPrizePicture(this, {0, .05_h}, prize, .25_h);
  caption = addText(this, {.at = {0, -.12_h}}, itemCaption(prize.type, prize.value), look(.045_h).shaded({0, 0, 0}, {1_u, -1_u}));
  const Vec2 badge{.1_h, .15_h};
  add<Sprite>({.at = badge, .height = .09_h}, "popup/selectitems/badge.png");
  addText(this, {.at = badge + Vec2{0, .002_h}}, "+" + to_string(prize.value), look(12_u, ink::white, "forcetogrobold").within(.062_h));
}

void PrizeNode::addBooster(const Prize& prize) {
  addPrizePicture(this, {0, .1_h}, prize, .25_h);
  caption = addText(this, {.at = {0, -.075_h}}, itemCaption(prize.type, prize.value), amountLook(.05_h));
  addText(this, {.at = {0, -.125_h}}, secondsToString(timeIn::oneUnit, prize.value), look(.035_h).shaded({111, 53, 14}, {1_u, -1_u}));
}

void PrizeNode::addCosmetic(const Prize& prize) {
  caption = add<Sprite>({.height = .55_h}, "popup/searchmatch/goldFlash.png");
  caption->opacity(0);
  caption->run(engine::fadeTo(200, .1f));
  addPriceTag(this, prize);
  addPrizePicture(this, {}, prize, .32_h);
}

void PrizeNode::grow() {
  scale(0);
  run(sequence(engine::scaleTo(1.25f, .15f, engine::ease::out(3)), engine::scaleTo(1.5f, 2)));
  sound("bonusRise2.wav");
}
