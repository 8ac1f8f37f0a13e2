// A bag that the team has filled, and the row from which a reward is collected.
#include "CardParts.h"
#include "MessageNodeBase.h"
#include "store/catalogue/Api.h"
#include "teams/chat/MessageItem.h"
#include "teams/service/Api.h"
#include "teams/service/Emblems.h"
#include "teams/weekend/Api.h"

using namespace engine;

namespace {

constexpr Color bagNewsColor{111, 190, 255};

class BagResultInfoNode : public MessageNodeBase {
 public:
  explicit BagResultInfoNode(const BagResultInfoStruct& info) {
    createBackgroundWithSingleItem("popup/team/bag-result-bg.png", .18_h);
    if (info.bagTypeNew == BagTypeNew::single)
      showOpened(info);
    else
      showCompleted(info.bagTypeNew);
    enlarge(1.1f);
  }

 private:
  void addNews(float x, float width, std::string words) {
    addText(card, {.at = {x, -maxHeight / 2}, .anchor = corner::left}, std::move(words),
            fittedLeft(cardLook(.035_h, bagNewsColor), {width, .8f * maxHeight}));
  }

  void showOpened(const BagResultInfoStruct& info) {
    const float middle = -maxHeight / 2;
    card->add<Sprite>({.at = {.08_h, middle}, .height = .1_h}, "popup/team/green-bg.png");
    card->add<Sprite>({.at = {.08_h, middle}, .height = .075_h},
                      info.bagType == 1 ? "popup/team/bag-result-icon.png" : "popup/team/super-bag.png");
    addNews(.15_h, .6f * maxWidth - .1_h,
            tr("Bag is opened, rewards are being prepared! Don't forget to come and get your reward in 24 hours!"));
    const RewardLook rewardLook{.textSize = .045_h, .onWall = true};
    addRewardText(card, info.prizeName, info.prizeValue, rewardLook)->pos({maxWidth - .26_h, middle});
    addRewardPicture(card, info.prizeName, info.prizeValue, rewardLook)->pos({maxWidth - .09_h, middle});
  }

  void showCompleted(BagTypeNew bag) {
    if (bag != BagTypeNew::bronze && bag != BagTypeNew::silver) bag = BagTypeNew::gold;
    breathe(card->add<Sprite>({.at = {.95f * maxWidth - .06_h, -maxHeight / 2}, .height = .12_h}, bagPicture(bag)));
    addNews(.05f * maxWidth, .75f * maxWidth,
            tr("%s is completed! Everyone who contributed can get their rewards.", TeamManager::getBagNameFromType(bag)));
  }
};

std::string rewardCall(BagTypeNew source) {
  if (source == BagTypeNew::chest) return tr("Team Matches ended and Team Chest is opened! Get your reward now.");
  if (source == BagTypeNew::single) return tr("Get your reward now!");
  return tr("Get your %s reward now!", TeamManager::getBagNameFromType(source));
}

class TakeRewardItemNode : public MessageNodeBase {
 public:
  explicit TakeRewardItemNode(const BagResultInfoStruct& info) {
    createBackgroundWithSingleItem("popup/team/take-reward-bg.png", .18_h);
    const float middle = -maxHeight / 2;
    const float textX = .17f * maxWidth;
    const bool hasRewardText = !isWearable(info.prizeName) || info.prizeName == "head";
    addRewardPicture(card, info.prizeName, info.prizeValue, {.onWall = true})->pos({.095_h, middle});
    addText(card, {.at = {textX, middle - (hasRewardText ? .02_h : 0)}, .anchor = corner::left}, rewardCall(info.bagTypeNew),
            fittedLeft(cardLook(info.bagTypeNew == BagTypeNew::chest ? .03_h : .035_h, bagNewsColor), {.57f * maxWidth, .08_h}));
    if (hasRewardText) {
      Node* amount = addRewardText(card, info.prizeName, info.prizeValue, {.onWall = true});
      amount->pos({textX - amount->familyBox().x, middle + .04_h});
    }
    rewardButton_ = addCardButton(card, {maxWidth - .14_h, middle}, .07_h, tr("Get Reward"));
    refuseWhileDimmed(rewardButton_);
    enlarge(1.1f);
  }
  ButtonImage* firstButton() const override { return rewardButton_; }

 private:
  ButtonImage* rewardButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const BagResultInfoStruct& body, const MessageDetail&, float) {
  return in->add<BagResultInfoNode>(body);
}

MessageNodeBase* addCard(Node* in, const TakeRewardStruct& body, const MessageDetail&, float) { return in->add<TakeRewardItemNode>(body); }
