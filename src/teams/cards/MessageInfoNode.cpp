// News that somebody has joined or left the team, or has another role now.
#include <algorithm>

#include "CardParts.h"
#include "MessageNodeBase.h"
#include "teams/chat/MessageItem.h"

using namespace engine;

namespace {

std::string membershipNews(const InfoMessageStruct& info) {
  switch (info.type) {
    case InfoMessageType::Joined:
      return tr("%s joined the team.", info.userName);
    case InfoMessageType::Left:
      return tr("%s left the team.", info.userName);
    case InfoMessageType::Kicked:
      return tr("%s is kicked from the team.", info.userName);
    case InfoMessageType::AssistantAssigned:
      return tr("%s is assigned as Assistant Captain.", info.userName);
    case InfoMessageType::AssistantRemoved:
      return tr("%s is no longer an Assistant Captain.", info.userName);
    case InfoMessageType::CaptainAssigned:
      return tr("%s is now the Captain of the team.", info.userName);
  }
  return "";
}

class MessageInfoNode : public MessageNodeBase {
 public:
  MessageInfoNode(const InfoMessageStruct& info, float availableWidth) {
    const bool good = info.type == InfoMessageType::Joined || info.type == InfoMessageType::AssistantAssigned;
    const Color color = good ? ink::cardText : Color{255, 255, 255, 160};
    Label* news = addText(card, {}, membershipNews(info), look(.033_h * getSceneScale(), color, "sourcesans.ttf").plain());
    wrapAt(news, .6f * availableWidth, Align::Center);
    maxWidth = std::max(.65_h, news->box().w + .08_h);
    maxHeight = std::max(news->box().h, news->lineHeight()) + .03_h;
    news->pos({maxWidth / 2, .002_h - maxHeight / 2});
    createBackgroundWithParts(good ? Bubble::green : Bubble::red);
    profileButton_ = addTapArea(card, {0, -maxHeight, maxWidth, maxHeight});
    enlarge(1.1f);
  }
  ButtonImage* firstButton() const override { return profileButton_; }

 private:
  ButtonImage* profileButton_ = nullptr;
};

}  // namespace

MessageNodeBase* addCard(Node* in, const InfoMessageStruct& body, const MessageDetail&, float width) {
  return in->add<MessageInfoNode>(body, width);
}
