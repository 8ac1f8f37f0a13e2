#include "SocketTCP.h"

#include "ServerSettings.h"
#include "core/Json.h"
#include "engine/App.h"
#include "engine/Store.h"

using engine::after, engine::every, engine::seconds;

SocketTCP::SocketTCP(ConnectionHost& controller) : controller_(controller) {}

void SocketTCP::init(bool latencyProbes) { start(latencyProbes ? Kind::Lobby : Kind::Match); }
void SocketTCP::initForChat() { start(Kind::Chat); }
void SocketTCP::initForTest() { start(Kind::Test); }

void SocketTCP::start(Kind kind) {
  kind_ = kind;
  startChecks();
}

void SocketTCP::startChecks() {
  if (checks_.running()) return;
  checks_ = every(alive, 1, [this] { loopCheckTimeOut(); });
  if (kind_ == Kind::Test) return;
  every(alive, 2.5f, [this] { loopCheckConnectionTypeChanged(); });
  every(alive, .5f, [this] {
    if (connected()) cmd(Session::Heartbeat);
  });
  if (kind_ == Kind::Lobby) every(alive, .1f, [this] { loopUDP(); });
}

void SocketTCP::destroy() {
  closeSocket();
  alive.end();
  listeners_.clear();
  connectionListeners_.clear();
}

void SocketTCP::post(std::function<void()> fn) {
  engine::post([owner = owner_, fn = std::move(fn)] {
    if (owner) fn();
  });
}

void SocketTCP::onMain(std::function<void()> fn) { std::this_thread::get_id() == mainThread_ ? fn() : post(std::move(fn)); }

// ---- Listeners

void SocketTCP::listen(int id, const std::string& group, Callback push) {
  listeners_.add({.commandId = id, .group = group, .onBytes = std::move(push.onBytes), .onJson = std::move(push.onJson)});
}

void SocketTCP::listenConnection(int event, const std::string& group, std::function<void()> fn) {
  connectionListeners_.push_back({group, event, std::move(fn)});
}

void SocketTCP::removeConnectionListeners(const std::string& group) {
  dropConnectionListeners([&](const CallbackConnection& l) { return l.group == group; });
}

void SocketTCP::removeAllListenersExceptSystem() {
  listeners_.removeAllExceptSystem();
  dropConnectionListeners([](const CallbackConnection& l) { return l.group != "System"; });
}

// ---- Requests

void SocketTCP::cmdBytes(int id, std::string body, std::string group, Callback reply) {
  request({.id = id, .body = std::move(body), .type = RawPayload, .group = std::move(group), .reply = std::move(reply)});
}

void SocketTCP::cmdJSON(int id, std::string json, std::string group, Callback reply) {
  request({.id = id, .body = std::move(json), .group = std::move(group), .reply = std::move(reply)});
}

void SocketTCP::cmdAES(int id, std::string json, std::string group, Callback reply) {
  request({.id = id, .body = std::move(json), .type = SecretPayload, .group = std::move(group), .reply = std::move(reply)});
}

void SocketTCP::request(SocketRequest r) {
  if (std::this_thread::get_id() != mainThread_) {
    engine::post([this, owner = owner_, r = std::move(r)]() mutable { owner ? request(std::move(r)) : engine::fire(r.onSilence); });
    return;
  }
  SocketMessage message{.commandId = r.id, .type = r.type, .body = std::move(r.body), .once = r.once};
  if (r.reply)
    message.ticket = listeners_.add({.commandId = r.id,
                                     .oneShot = true,
                                     .group = r.group.empty() ? defaultGroup : std::move(r.group),
                                     .onBytes = std::move(r.reply.onBytes),
                                     .onJson = std::move(r.reply.onJson),
                                     .onSilence = std::move(r.onSilence),
                                     .patience = r.limit});
  unsigned ticket = message.ticket;
  if (!send(std::move(message))) listeners_.silence(ticket);
}

// False: it will not leave, now or later.
bool SocketTCP::send(SocketMessage message) {
  if (controller_.isOffline() && controller_.lobbyConnection() == this)
    return controller_.answerOffline(*this, message.commandId, message.body);
  if (!connected() && !(session_.alive() && ResendCache::keeps(message.commandId))) return false;
  if (message.type == SecretPayload) {
    auto secret = encrypted(message.body, key_);
    if (!secret) return false;
    message.body = std::move(*secret);
  } else if (kind_ != Kind::Chat && (message.commandId == Session::JoinLobby || message.commandId == Session::JoinMatch)) {
    session_.join(message.commandId, message.body, controller_.lobbyId(), controller_.matchId());
  }
  transmit(std::move(message));
  return true;
}

void SocketTCP::transmit(SocketMessage message) {
  message.lobbyKind = session_.lobbyKind();
  if (!message.sentAt) message.sentAt = seconds();
  // Remembered before it leaves, for the reply may be quick.
  if (ResendCache::keeps(message.commandId) && !(connected() && message.once)) session_.cache.remember(message);
  if (connected()) transport_->send(message.commandId, message.type, message.body);
}

bool SocketTCP::readInTCP(int id, short type, std::vector<char>* payload) {
  std::vector<CallbackListener> hearers = listeners_.hear(id);
  session_.cache.answered(id, hearers.empty() || !hearers.back().oneShot ? 0 : hearers.back().ticket);
  std::optional<std::string> text;
  for (const CallbackListener& hearer : hearers) {
    if (hearer.onBytes) hearer.onBytes(id, payload->data(), int(payload->size()));
    if (!hearer.onJson) continue;
    if (!text) text = readText(type, *payload);
    if (!text) {
      engine::fire(hearers.back().onSilence);
      return false;
    }
    hearer.onJson(id, text->c_str());
  }
  return true;
}

std::optional<std::string> SocketTCP::readText(short type, const std::vector<char>& payload) const {
  std::string_view bytes(payload.data(), payload.size());
  auto text = type == SecretPayload ? decrypted(bytes, key_) : std::string(bytes);
  if (text && kind_ != Kind::Chat && !Json::parse(*text).has("")) return {};
  return text;
}
