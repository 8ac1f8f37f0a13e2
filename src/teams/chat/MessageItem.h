// One message of the wall: the header that all have, and the body of its kind.
#pragma once

#include <memory>

#include "MessageBodies.h"
#include "teams/cards/Cards.h"

struct MessageWithTime;

enum class MessageKind {
  chat = 1,
  info,
  announcement,
  matchResult,
  matchRequest,
  purchase,
  bagResult,
  globalAnnouncement,
  takeReward,  // made on the device only
  endOfDay,
  newBagResult,
  matchesInfo,
  teamMatchReport,
  matchesGoingOn,
};

enum class MessageAlignment { left = 1, own, centre };

struct MessageDetail {
  TeamMember playerInfo{};   // the sender
  double sendTimestamp = 0;  // milliseconds since the epoch
  MessageAlignment alignment{};
  MessageKind messageType{};
  double messageId = 0;  // when it was written, by the writer's clock; removals name this number
};

class MessageItemBase {
 public:
  virtual ~MessageItemBase() = default;
  virtual bool setDataFromString(const Json& document);       // the base reads the header, each kind only its body
  virtual std::string seriliazeJson() const { return ""; }    // each time under a new `messageId`
  MessageNodeBase* createMessageItem(Node* in, float width);  // unless `messageNode` is there

  MessageDetail detail;
  MessageNodeBase* messageNode = nullptr;  // clear this when you remove the node

 protected:
  Body createBaseJsonDocument() const;
  virtual MessageNodeBase* addNode(Node* /*in*/, float /*width*/) const { return nullptr; }
};

template <class Content>
class MessageItem : public MessageItemBase {
 public:
  explicit MessageItem(MessageDetail header = {}, Content content = {}) : body(std::move(content)) { detail = std::move(header); }

  bool setDataFromString(const Json& document) override {
    body.fromJson(document.object(Content::key));
    constexpr bool optional = requires { Content::mayBeMissing; };
    return optional || document.has(Content::key);
  }
  std::string seriliazeJson() const override {
    if constexpr (requires { body.ToJson(); }) return createBaseJsonDocument().add(Content::key, body.ToJson()).text();
    return "";
  }

  Content body;

 private:
  MessageNodeBase* addNode(Node* in, float width) const override { return addCard(in, body, detail, width); }
};

using ChatItemClass = MessageItem<ChatStruct>;
using InfoItemClass = MessageItem<InfoMessageStruct>;
using AnnouncementItemClass = MessageItem<AnnouncementStruct>;
using MatchResultInfoItemClass = MessageItem<MatchResultInfoStruct>;
using MatchRequestItemClass = MessageItem<MatchInviteStruct>;
using PurchaseInfoItemClass = MessageItem<PurchaseInfoStruct>;
using BagResultInfoItemClass = MessageItem<BagResultInfoStruct>;
using NewBagResultInfoItemClass = BagResultInfoItemClass;
using GlobalAnnouncementItemClass = MessageItem<GlobalAnnouncementStruct>;
using TakeRewardItemClass = MessageItem<TakeRewardStruct>;
using EndOfDayItemClass = MessageItem<EndOfDayStruct>;
using MatchesInfoItemClass = MessageItem<MatchesInfoStruct>;
using TeamMatchReportItemClass = MessageItem<TeamMatchReportBody>;

// Returns null if the text is no message, lacks its body, or is of a kind that the chat doesn't carry.
std::unique_ptr<MessageItemBase> readMessage(const MessageWithTime& message);

template <class Content>
const Content* bodyOf(const MessageItemBase& item) {  // null for another kind
  const auto* kind = dynamic_cast<const MessageItem<Content>*>(&item);
  return kind ? &kind->body : nullptr;
}
