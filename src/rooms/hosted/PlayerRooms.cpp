#include "Api.h"
#include "RoomLaunch.h"
#include "RoomState.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/App.h"
#include "net/SocketTCP.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

Json lastMatchRules;
engine::Alive seatsWanted;  // renewed when the player goes to play elsewhere: a room that he asked for before is left at once

void startMatch(const Json& push) {
  if (!push.has("iid") || !push.isObject("rules")) return;
  if (RoomState::held().hasLeft()) return;  // the player left just as the owner pressed Start
  if (launchIfFree(roomMatchSetup(push), .2f)) lastMatchRules = push.object("rules");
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
  // A new session is in no room. But a match may begin a new session on this line, too, and then the player stays in his room.
  socket->listenConnection(SocketTCP::Connected, "System", [] {
    if (delegate()->pageState != pages::Game) RoomState::held().lost();
  });
}

bool PlayerRooms::on() {
  return !delegate()->offline && delegate()->features.contains("playerRooms") && delegate()->featureOn("playerRooms");
}

bool PlayerRooms::inRoom() const { return RoomState::held().inRoom(); }

bool PlayerRooms::takeRoom(const Reply& reply) { return reply.ok && RoomState::held().take(reply.result); }

void PlayerRooms::enter(int command, const Body& request, PopupBase* door) {
  const engine::Alive::Token page = engine::page()->alive;
  auto ended = [this, door = engine::Weak(door), page, wanted = engine::Alive::Token(seatsWanted)](const Reply& reply) {
    takeRoom(reply);  // even if the page has gone, because the server has put the player into the room
    if (!wanted && inRoom()) leave();
    if (!wanted || !page) return;
    if (inRoom()) {
      if (door) door->close();
      openPlayerRoom();
    } else if (reply.silent || !reply.error.empty()) {
      refused(reply, tr("Info"));
    } else {
      DialogSimpleAlert::show(tr("Info"), tr("The room is gone."));
    }
  };
  // After silence, asks which room the player is in, because the lost answer may have been a yes.
  auto answered = [ended, page](const Reply& reply) {
    if (!reply.silent) return ended(reply);
    auto found = [ended, reply](const Reply& current) { ended(current.result.isObject("room") ? current : reply); };
    ask(account, command::currentRoom, Body::literal("{}"), found, {.overlay = bool(page)});  // never over a match
  };
  ask(account, command, request, answered, {.overlay = true, .once = command == command::createRoom});
}

void PlayerRooms::leave() {
  RoomState::held().leave();
  tell(command::leaveRoom, Body::literal("{}"));
}

void PlayerRooms::playElsewhere() {
  seatsWanted.renew();
  if (inRoom()) leave();
}

void PlayerRooms::setReady(bool ready) { tell(command::readyInRoom, {{"ready", ready}}); }

void PlayerRooms::say(const std::string& text) {
  RoomState::held().said(text);
  tell(command::sayInRoom, {{"text", text}});
}

// Not repeated after a resume, because it could kick the next guest.
void PlayerRooms::kickGuest() { tell(command::kickGuest, Body::literal("{}"), {.once = true}); }

void PlayerRooms::watch(int64_t matchId) {
  auto answered = [](const Reply& reply) {
    if (!refused(reply, tr("Info"))) launchIfFree(watchedMatchSetup(reply.result));
  };
  ask(engine::page()->alive, command::watchMatch, {{"match", matchId}}, answered, {.overlay = true});
}

int PlayerRooms::powerSlots() const { return powerSlotsOf(lastMatchRules); }

bool PlayerRooms::powerAllowed(const std::string& key) const { return powerAllowedBy(lastMatchRules, key); }

void PlayerRooms::returnToRoom() { delegate()->page("Menu"); }
