// A member has bought diamonds, and everybody gets some.
#include "CardParts.h"
#include "MessageNodeBase.h"
#include "store/money/Api.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

class PurchaseInfoNode : public MessageNodeBase {
 public:
  PurchaseInfoNode(const PurchaseInfoStruct& purchase, const TeamMember& buyer) {
    createBackgroundWithSingleItem("popup/team/purchase-bg.png", .2_h, 1.12_h);
    const float middle = -maxHeight / 2;
    const int packet = IAPManager::getDiamondPacketNo(purchase.packetName);
    const auto* picture = card->add<Sprite>({.at = {maxWidth - .03_h, middle}, .anchor = corner::right, .height = .75f * maxHeight},
                                            IAPManager::getDiamondPacketIcon(packet));
    addHeadTile(card, {.08_h, middle}, buyer);
    addText(card, {.at = {.15_h, middle}, .anchor = corner::left},
            tr("%s purchased a %s and every team member received %s diamonds as gift.", buyer.userName,
               IAPManager::getDiamondPacketName(packet), intFormat(purchase.diamondEarned)),
            fittedLeft(cardLook(.033_h), {picture->box().x - .17_h, .8f * maxHeight}));
    profileButton_ = addTapArea(card, {.03_h, middle - .05_h, .1_h, .1_h});
    enlarge(1.1f);
  }
  ButtonImage* firstButton() const override { return profileButton_; }

 private:
  ButtonImage* profileButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const PurchaseInfoStruct& body, const MessageDetail& detail, float) {
  return in->add<PurchaseInfoNode>(body, detail.playerInfo);
}
