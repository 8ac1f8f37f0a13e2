#include "Rewards.h"

#include <algorithm>

#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "ui/Make.h"

using namespace engine;

RewardText::RewardText(const std::string& kind, int value, RewardLook rewardLook) {
  const bool diamonds = kind == "diamond";
  const bool money = diamonds || kind == "gold";
  const Color color = diamonds && !rewardLook.onWall ? ink::diamond : ink::white;
  rewardLabel = addText(this, {}, itemCaption(kind, value), look(rewardLook.textSize, color).within(money ? .14_h : .2_h));
  if (money) addCurrency(diamonds);
}

void RewardText::addCurrency(bool diamonds) {
  auto* icon = add<Sprite>({.anchor = corner::left, .height = rewardLabel->box().h - .008_h},
                           diamonds ? "page/purchase/diamondMarket.png" : "page/purchase/goldParticle.png");
  rewardLabel->pos({-icon->box().w / 2 - (diamonds ? .001_h : .008_h), 0});
  icon->pos(Vec2{rewardLabel->box().right(), 0} + (diamonds ? Vec2{.011_h, 0} : Vec2{.008_h, -.001_h}));
}

RewardText* addRewardText(Node* in, const std::string& kind, int value, RewardLook rewardLook) {
  return in->add<RewardText>(kind, value, rewardLook);
}

Node* addRewardPicture(Node* in, const std::string& kind, int value, RewardLook rewardLook) {
  if (kind == "gold" && rewardLook.onWall) value = std::max(value, IAPManager::getGoldPacketAmmount(0));
  Node* image = addItemPicture(in, kind, value, rewardLook.onWall ? .33_h : .19_h);
  image->scale(.3f);
  if (kind != "kombin") image->run(forever(sequence(scaleTo(.35f, 1.1f, ease::sineOut), scaleTo(.3f, 1.1f, ease::sineIn))));
  return image;
}

std::string getTextForIndex(int index, int rankLimit) {
  if (index == 1) return tr("Champion");
  return index >= 2 && index <= 5 ? tr("Top %s", intFormat(rankLimit)) : "";
}
