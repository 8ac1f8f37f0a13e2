// The card that shows each kind of wall message, for a wall of that width.
#pragma once

#include "core/Words.h"
#include "teams/chat/MessageBodies.h"

class MessageNodeBase;
struct MessageDetail;

MessageNodeBase* addCard(Node* in, const ChatStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const InfoMessageStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const AnnouncementStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const GlobalAnnouncementStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const MatchResultInfoStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const MatchInviteStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const PurchaseInfoStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const MatchesInfoStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const BagResultInfoStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const TakeRewardStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const EndOfDayStruct& body, const MessageDetail& detail, float width);
MessageNodeBase* addCard(Node* in, const TeamMatchReportBody& body, const MessageDetail& detail, float width);
