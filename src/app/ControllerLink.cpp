#include "ControllerLink.h"

#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/OfflineProfile.h"
#include "social/news/Api.h"

bool ControllerLink::isInBackground() const { return delegate()->inBackground; }
bool ControllerLink::isOffline() const { return delegate()->offline; }
const SocketTCP* ControllerLink::lobbyConnection() const { return delegate()->mainSocket.get(); }
std::string ControllerLink::lobbyId() const { return delegate()->lobbyInstanceId; }
std::string ControllerLink::matchId() const { return delegate()->matchInstanceId; }

const SocketTCP* ControllerLink::matchConnection() const { return delegate()->matchSocket; }
bool ControllerLink::isOnSplash() const { return delegate()->pageState == pages::Splash; }
int ControllerLink::connectionType() const { return Bridge::getInstance()->getConnectionType(); }
int ControllerLink::number(std::string_view name) const { return delegate()->number(name); }
bool ControllerLink::hasNeedToConnectLobby() const { return delegate()->hasNeedToConnectLobby(); }
void ControllerLink::checkAutoAcceptMatchRequest() { delegate()->checkAutoAcceptMatchRequest(); }
void ControllerLink::matchConnectionFailed() { delegate()->forceFakePlayer = true; }

bool ControllerLink::answerOffline(SocketTCP& socket, int command, std::string_view body) {
  return OfflineProfile::getInstance()->answer(socket, command, body);
}

ConnectionHost::Device ControllerLink::device() const {
  const auto push = NotificationManager::getInstance()->push();
  return {delegate()->platformName, GameManager::getInstance()->languageCode, push.token, push.playerId};
}
