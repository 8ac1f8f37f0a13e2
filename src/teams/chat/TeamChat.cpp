// The game's only `ChatHandler`, and what the rest of the game does with it.
#include "Api.h"
#include "ChatHandler.h"
#include "MessageItem.h"
#include "core/UserSettings.h"
#include "teams/service/Api.h"

namespace {
ChatHandler* theChat = nullptr;  // made when first needed; lives as long as the process
}

ChatHandler* TeamManager::getChatHandler() {
  auto ownRoom = [this] { return ChatRoom{UserSettings::getInstance()->getUserID(), team_.clanId, team_.chatIp, team_.chatPort}; };
  if (!theChat) theChat = new ChatHandler(ownRoom);
  return theChat;
}

void closeTeamChat() {
  if (theChat) theChat->close();
}

void countNewChatMessages(std::function<void(int)> done) {
  TeamManager::getInstance()->getChatHandler()->getNumberOfNewMessages(std::move(done));
}

void TeamManager::shareMatchResult(const UserMatchResult& a, const UserMatchResult& b, bool isClanMatch, Fn done) {
  const auto& user = *UserSettings::getInstance();
  const bool firstIsOwn = a.userId == user.getUserID();
  const UserMatchResult& own = firstIsOwn ? a : b;
  const UserMatchResult& other = firstIsOwn ? b : a;
  const TeamMember me{.userName = user.getUsername(), .style = user.getStyle(), .userId = user.getUserID(), .supporters = own.fans};
  const TeamMember opponent{.userName = other.userName, .style = other.style, .userId = other.userId, .supporters = other.fans};
  const MatchResultInfoItemClass item({.playerInfo = me, .alignment = MessageAlignment::centre, .messageType = MessageKind::matchResult},
                                      {own.score, opponent, other.score, isClanMatch});
  getChatHandler()->sendMessageUsingLobby(item.seriliazeJson(), std::move(done));
}
