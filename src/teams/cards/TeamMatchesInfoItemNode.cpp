// News of the weekend's team matches.
#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

std::string teamMatchesNews(const MatchesInfoStruct& info) {
  switch (info.infoType) {
    case MatchesInfoType::started:
      return tr("Team Matches has started! It's' time to win for you team. Do your best!");
    case MatchesInfoType::missed:
      return tr("Team Matches ended! You missed great rewards by not participating.");
    case MatchesInfoType::ranked:
      return stringReplace(tr("Team Matches ended! You ranked %i. among XXX teams.", info.teamRank), "XXX", intFormat(info.totalCount));
    case MatchesInfoType::goingOn:
      return tr("Team Matches are on going! Get wins and rank your team higher!");
  }
  return "";
}

class TeamMatchesInfoItemNode : public MessageNodeBase {
 public:
  explicit TeamMatchesInfoItemNode(const MatchesInfoStruct& info) {
    createBackgroundWithSingleItem("popup/team/team-matches-chat-bg.png", .18_h);
    const bool goingOn = info.infoType == MatchesInfoType::goingOn;
    const float middle = -maxHeight / 2;
    breathe(card->add<Sprite>({.at = {goingOn ? .085_h : .95f * maxWidth - .06_h, middle}, .height = .12_h},
                              "popup/team/team-matches-chat-icon.png"));
    addText(card, {.at = {goingOn ? .16_h : .05f * maxWidth, middle}, .anchor = corner::left}, teamMatchesNews(info),
            fittedLeft(cardLook(.035_h, ink::gold), {(goingOn ? .6f : .75f) * maxWidth, .8f * maxHeight}));
    if (goingOn) {
      playButton_ = addCardButton(card, {maxWidth - .14_h, middle}, .07_h, tr("Play"));
      refuseWhileDimmed(playButton_);
    }
    enlarge(1.1f);
  }
  ButtonImage* firstButton() const override { return playButton_; }

 private:
  ButtonImage* playButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const MatchesInfoStruct& body, const MessageDetail&, float) {
  return in->add<TeamMatchesInfoItemNode>(body);
}
