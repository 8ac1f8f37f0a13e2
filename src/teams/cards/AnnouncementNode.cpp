// An announcement: one of the game's own texts to the team, or the server's to everybody.
#include <algorithm>

#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"
#include "teams/service/Api.h"

using namespace engine;

namespace {

std::string announcementText(AnnouncementType type) {
  const TeamManager& teams = *TeamManager::getInstance();
  if (type == AnnouncementType::diamondGift)
    return tr("If you purchase a diamond packet from the market, all of your teammates will receive extra %%%i of it as reward.",
              teams.clanGiftPercent);
  if (type != AnnouncementType::teamCreated) return "";
  // clang-format off
  const std::string welcome = tr("Your team %s is created and ready! You are the owner and Captain of this team. Find new players for your team, invite your friends and rank higher in the leaderboards. Complete the bag with your members and win surprise rewards. Play friendly matches and improve your skills. You can edit your team in the settings section.*NL*NLDON’T FORGET, you are the Captain of this team and your team’s fate is in your hands.", teams.getTeamData().name);
  // clang-format on
  return stringReplace(welcome, "*NL", "\n");
}

class AnnouncementNode : public MessageNodeBase {
 public:
  AnnouncementNode(std::string text, const MessageDetail& detail, float widestText, bool invites) {
    const Rect title = addCardHeading(card, "popup/team/announcement-icon.png", tr("Announcement"), ink::cardBlue)->box();
    Label* body = addText(card, {.at = {title.x, title.y - .01_h}, .anchor = corner::topLeft}, std::move(text),
                          cardLook(.04_h * getSceneScale(), ink::cardText, "sourcesans.ttf"));
    wrapAt(body, widestText);
    const float roomForAge = .17_h;
    maxWidth = std::max(title.right() + roomForAge, body->box().right()) + .035_h;
    maxHeight = std::max(.13_h, .023_h - body->box().y) + (invites ? .143_h : 0);
    addMessageAge(card, {maxWidth - .035_h, title.y}, detail);
    createBackgroundWithParts(Bubble::blue);
    if (invites) inviteButton_ = addCardButton(card, {maxWidth / 2, .08_h - maxHeight}, .1_h, tr("Invite"), .45f);
  }
  ButtonImage* firstButton() const override { return inviteButton_; }

 private:
  ButtonImage* inviteButton_ = nullptr;
};

class GlobalAnnouncementNode : public AnnouncementNode {
 public:
  GlobalAnnouncementNode(const GlobalAnnouncementStruct& body, const MessageDetail& detail, float availableWidth)
      : AnnouncementNode(stringReplace(body.text, "\\n", "\n"), detail, .6f * availableWidth, false) {}
};

}  // namespace

MessageNodeBase* addCard(Node* in, const AnnouncementStruct& body, const MessageDetail& detail, float width) {
  return in->add<AnnouncementNode>(announcementText(body.type), detail, .6f * width - .035_h, body.type == AnnouncementType::teamCreated);
}

MessageNodeBase* addCard(Node* in, const GlobalAnnouncementStruct& body, const MessageDetail& detail, float width) {
  return in->add<GlobalAnnouncementNode>(body, detail, width);
}
