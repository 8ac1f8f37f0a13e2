#include "MessageItem.h"

#include <cmath>
#include <map>

#include "ChatHandler.h"
#include "engine/Clock.h"
#include "teams/service/Api.h"

namespace {

template <class Item>
std::unique_ptr<MessageItemBase> makeItem() {
  return std::make_unique<Item>();
}

const std::map<MessageKind, std::unique_ptr<MessageItemBase> (*)()> itemMakers{
    {MessageKind::chat, makeItem<ChatItemClass>},
    {MessageKind::info, makeItem<InfoItemClass>},
    {MessageKind::announcement, makeItem<AnnouncementItemClass>},
    {MessageKind::matchResult, makeItem<MatchResultInfoItemClass>},
    {MessageKind::matchRequest, makeItem<MatchRequestItemClass>},
    {MessageKind::purchase, makeItem<PurchaseInfoItemClass>},
    {MessageKind::bagResult, makeItem<BagResultInfoItemClass>},
    {MessageKind::globalAnnouncement, makeItem<GlobalAnnouncementItemClass>},
    {MessageKind::endOfDay, makeItem<EndOfDayItemClass>},
    {MessageKind::newBagResult, makeItem<NewBagResultInfoItemClass>},
    {MessageKind::matchesInfo, makeItem<MatchesInfoItemClass>},
    {MessageKind::teamMatchReport, makeItem<TeamMatchReportItemClass>},
    {MessageKind::matchesGoingOn, makeItem<MatchesInfoItemClass>},
};

}  // namespace

std::unique_ptr<MessageItemBase> readMessage(const MessageWithTime& message) {
  const Json document = Json::parse(message.message);
  MessageItemBase header;
  if (!header.setDataFromString(document)) return nullptr;
  const auto maker = itemMakers.find(header.detail.messageType);
  if (maker == itemMakers.end()) return nullptr;
  std::unique_ptr<MessageItemBase> item = maker->second();
  item->detail = std::move(header.detail);
  item->detail.sendTimestamp = message.time;
  return item->setDataFromString(document) ? std::move(item) : nullptr;
}

bool MessageItemBase::setDataFromString(const Json& document) {
  const Json header = document.object("messageDetail");
  if (!header.isObject()) return false;
  detail.alignment = MessageAlignment(header.number("alignment"));
  if (header.has("playerInfo")) {
    detail.playerInfo = readWallMember(header.object("playerInfo"));
    if (detail.alignment != MessageAlignment::centre)
      detail.alignment = detail.playerInfo.isMe ? MessageAlignment::own : MessageAlignment::left;
  }
  detail.sendTimestamp = header.real("sendTimestamp");
  detail.messageId = header.real("messageId");
  detail.messageType = MessageKind(header.number("messageType"));
  return true;
}

Body MessageItemBase::createBaseJsonDocument() const {
  const Body header{{"playerInfo", detail.playerInfo.ToJson()},
                    {"messageType", detail.messageType},
                    {"alignment", detail.alignment},
                    {"sendTimestamp", detail.sendTimestamp},
                    {"messageId", std::floor(engine::epochSeconds() * 1000)},
                    {"ip", TeamManager::getInstance()->getChatHandler()->ip}};
  return {{"messageDetail", header}};
}

MessageNodeBase* MessageItemBase::createMessageItem(Node* in, float width) {
  if (detail.messageType != MessageKind::chat) detail.alignment = MessageAlignment::centre;
  if (!messageNode) messageNode = addNode(in, width);
  return messageNode;
}
