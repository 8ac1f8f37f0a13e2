// A member's open invitation to a match.
#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

class MatchInviteNode : public MessageNodeBase {
 public:
  MatchInviteNode(const MatchInviteStruct& invite, const TeamMember& sender) {
    createBackgroundWithSingleItem("popup/team/match-request.png", .2_h, 1.12_h);
    const float middle = -maxHeight / 2;
    const Vec2 square{.09_h, middle};
    addHeadTile(card, square, sender);
    addRoleMark(card, square - Vec2{.03_h, .032_h}, sender);
    addNameAndFans(card, square + Vec2{.17_h, .02_h}, sender, ink::gold);
    profileButton_ = addTapArea(card, {.04_h, middle - .05_h, .33_h, .1_h});

    auto* versus = card->add<Sprite>({.at = {maxWidth / 2, middle}, .height = .16_h}, "popup/team/vs.png");
    const Vec2 full = versus->scale();
    versus->run(forever(sequence(scaleTo(full * .95f, .4f, ease::sineOut), scaleTo(full, .4f, ease::sineIn))));

    answerButton_ = addCardButton(card, {maxWidth - .21_h, middle}, .1_h, sender.isMe ? tr("Cancel") : tr("Join"));
    if (!sender.isMe && invite.goldValue != 0) showBet(invite.goldValue);
    enlarge(1.1f);
  }
  ButtonImage* firstButton() const override { return answerButton_; }
  ButtonImage* secondButton() const override { return profileButton_; }

 private:
  void showBet(int gold) {
    const float coin = 15_u;
    Label* amount = answerButton_->label;
    amount->text(intFormat(gold));
    amount->maxWidth(.75f * answerButton_->size().x - coin);
    amount->pos(amount->pos() - Vec2{.008_h + coin / 2, 0});
    answerButton_->holder->add<Sprite>({.at = {amount->box().right() + .016_h + coin / 2, amount->pos().y}, .height = coin},
                                       "page/purchase/goldParticle.png");
  }

  ButtonImageWithText* answerButton_ = nullptr;
  ButtonImage* profileButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const MatchInviteStruct& body, const MessageDetail& detail, float) {
  return in->add<MatchInviteNode>(body, detail.playerInfo);
}
