// A finished match: the sender on the left, the opponent on the right, and the loser in red.
#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

class MatchResultInfoNode : public MessageNodeBase {
 public:
  MatchResultInfoNode(const MatchResultInfoStruct& result, const TeamMember& sender) {
    createBackgroundWithSingleItem("popup/team/match-result.png", .2_h, 1.12_h);
    centre_ = {maxWidth / 2, -maxHeight / 2 - .01_h};
    card->add<Sprite>({.at = centre_, .height = .078_h}, "popup/team/vs.png");
    leftProfileButton_ = addSide(-1, sender, result.myScore, result.opponentScore);
    rightProfileButton_ = addSide(1, result.opponentInfo, result.opponentScore, result.myScore);
    const std::string headline = result.isClanMatch ? tr("A friendly match has finished") : tr("%s shared a match result", sender.userName);
    addText(card, {.at = {centre_.x, -.035_h}}, headline, look(.025_h, {255, 255, 255, 170}).plain().within(.8_h));
    enlarge(1.1f);
  }
  ButtonImage* firstButton() const override { return leftProfileButton_; }
  ButtonImage* secondButton() const override { return rightProfileButton_; }

 private:
  ButtonImage* addSide(float side, const TeamMember& player, int score, int against) {
    auto outwards = [&](float x, float y = 0) { return centre_ + Vec2{side * x, y}; };
    const bool lost = score < against;
    const Vec2 square = outwards(.475_h);
    addHeadTile(card, square, player, lost ? "popup/team/red-bg.png" : "popup/team/green-bg.png", side > 0);
    addRoleMark(card, square - Vec2{.03_h, .032_h}, player);
    addNameAndFans(card, outwards(.305_h, .02_h), player, lost ? Color{255, 0, 0} : ink::gold);
    addText(card, {.at = outwards(.125_h)}, to_string(score), look(.0765_h).plain().outlined(.006_h).within(.12_h));
    return addTapArea(card, {outwards(.36_h).x - .165_h, centre_.y - .05_h, .33_h, .1_h});
  }

  Vec2 centre_{};
  ButtonImage* leftProfileButton_ = nullptr;
  ButtonImage* rightProfileButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const MatchResultInfoStruct& body, const MessageDetail& detail, float) {
  return in->add<MatchResultInfoNode>(body, detail.playerInfo);
}
