// The one chat of the run, as the rest of the game sees it.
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

void postMatchResult(const SharedResult& result, Fn done) {
  const MatchResultInfoItemClass item(
      {.playerInfo = result.player, .alignment = MessageAlignment::centre, .messageType = MessageKind::matchResult},
      {result.myScore, result.opponent, result.opponentScore, result.isClanMatch});
  TeamManager::getInstance()->getChatHandler()->sendMessageUsingLobby(item.seriliazeJson(), std::move(done));
}
