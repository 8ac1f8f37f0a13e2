#include "Api.h"
#include "RoomLaunch.h"
#include "RoomState.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "net/SocketTCP.h"
#include "ui/PopupManager.h"

namespace {

Json lastMatchRules;

void leaveLobbyFor(MatchSetup setup, float wait) {
  PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
  launchMatch(std::move(setup), wait);
}

void startMatch(const Json& push) {
  if (!push.has("iid") || !push.isObject("rules")) return;
  lastMatchRules = push.object("rules");
  leaveLobbyFor(roomMatchSetup(push), .2f);
}

}  // namespace

RoomState& RoomState::held() {
  static auto* state = new RoomState([] { return UserSettings::getInstance()->getUsername(); });
  return *state;
}

PlayerRooms* PlayerRooms::getInstance() {
  static auto* instance = new PlayerRooms;
  return instance;
}

void PlayerRooms::listen(SocketTCP* socket) {
  onPush(app, command::roomChanged, [](const Reply& push) { RoomState::held().changed(push.whole); }, {.via = socket});
  onPush(app, command::roomMatchStarts, [](const Reply& push) { startMatch(push.whole); }, {.via = socket});
  onPush(app, command::saidInRoom, [](const Reply& push) { RoomState::held().heard(push.whole); }, {.via = socket});
  // A new session is in no room. A match may begin one on the lobby's line, and its room must outlast that.
  socket->listenConnection(SocketTCP::Connected, "System", [] {
    if (delegate()->pageState != pages::Game) RoomState::held().lost();
  });
}

bool PlayerRooms::on() {
  return !delegate()->offline && delegate()->features.contains("playerRooms") && delegate()->featureOn("playerRooms");
}

bool PlayerRooms::inRoom() const { return RoomState::held().inRoom(); }

bool PlayerRooms::takeRoom(const Reply& reply) { return reply.ok && RoomState::held().take(reply.result); }

void PlayerRooms::leave() {
  RoomState::held().clear();
  tell(command::leaveRoom, Body::literal("{}"));
}

void PlayerRooms::watch(int64_t matchId) {
  auto answered = [](const Reply& reply) {
    if (!refused(reply, tr("Info"))) leaveLobbyFor(watchedMatchSetup(reply.result), 0);
  };
  ask(engine::page()->alive, command::watchMatch, {{"match", matchId}}, answered, {.overlay = true});
}

int PlayerRooms::powerSlots() const { return powerSlotsOf(lastMatchRules); }

bool PlayerRooms::powerAllowed(const std::string& key) const { return powerAllowedBy(lastMatchRules, key); }

void PlayerRooms::returnToRoom() { delegate()->page("Menu"); }
